/*
 * Converts single values between C++ and JSON for the record templates. Writers append to one
 * string; readers assign only when the JSON type fits, so otherwise the old value stays.
 */
#include "services/record_text.h"

#include <charconv>
#include <cmath>
#include <limits>

void RecordWriter::add(float value) {
    char text[32];
    if (!std::isfinite(value)) value = 0;  // JSON has no infinity and no NaN
    text_.append(text, std::to_chars(text, std::end(text), value).ptr);
}

void RecordWriter::add(const std::string& value) {
    // Quotes and escapes the text; invalid UTF-8 is replaced, where the default handler would
    // throw.
    text_ += nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

void RecordReader::take(const Json& from, bool& value) {
    if (from.is_boolean()) value = from.get<bool>();
}

void RecordReader::take(const Json& from, int64_t& value) {
    // Larger unsigned numbers are capped. Fractions are cut, so 2.7 gives 2; 9e18 lies just below
    // 2^63, where the cast becomes undefined.
    if (from.is_number_unsigned())
        value = int64_t(std::min<uint64_t>(from.get<uint64_t>(), std::numeric_limits<int64_t>::max()));
    else if (from.is_number_integer())
        value = from.get<int64_t>();
    else if (from.is_number() && std::abs(from.get<double>()) < 9e18)
        value = int64_t(from.get<double>());
}

void RecordReader::take(const Json& from, int& value) {
    // Starts from the old value, so a wrong type changes nothing; 3000000000 becomes 2147483647.
    int64_t wide = value;
    take(from, wide);
    value = int(std::clamp<int64_t>(wide, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

void RecordReader::take(const Json& from, float& value) {
    if (from.is_number() && std::abs(from.get<double>()) <= std::numeric_limits<float>::max())
        value = from.get<float>();
}

void RecordReader::take(const Json& from, std::string& value) {
    if (from.is_string()) value = from.get<std::string>();
}
