// Writes records as compact JSON, and reads them. Fields keep their order.
#pragma once
#include <array>
#include <cstdint>
#include <nlohmann/json.hpp>
#include <string>

class RecordWriter {
public:
    template <class Record>
    static std::string text(const Record& record) {
        RecordWriter writer;
        const_cast<Record&>(record).each(writer);  // `each` isn't const, since readers use it too
        return writer.text_ + "}";
    }
    template <class T>
    void operator()(const char* field, const T& value) {
        text_ += text_.size() > 1 ? ",\"" : "\"";
        text_ += field;
        text_ += "\":";
        add(value);
    }

private:
    void add(bool value) { text_ += value ? "true" : "false"; }
    void add(int64_t value) { text_ += std::to_string(value); }
    void add(int value) { add(int64_t(value)); }
    void add(float value);  ///< writes as few digits as needed to read the same value back
    void add(const std::string& value);
    template <class T, size_t count>
    void add(const std::array<T, count>& values) {
        text_ += '[';
        for (size_t i = 0; i < count; i++) {
            if (i) text_ += ',';
            add(values[i]);
        }
        text_ += ']';
    }
    std::string text_ = "{";
};

/// Reads the fields of a record from JSON. A field that is missing or of another type keeps its value. A list in the
/// file may be longer or shorter than the record's.
class RecordReader {
public:
    explicit RecordReader(const nlohmann::json& object) : object_(object) {}
    template <class T>
    void operator()(const char* field, T& value) {
        if (auto found = object_.find(field); found != object_.end()) take(*found, value);
    }

private:
    using Json = nlohmann::json;
    static void take(const Json& from, bool& value);
    static void take(const Json& from, int& value);
    static void take(const Json& from, int64_t& value);
    static void take(const Json& from, float& value);
    static void take(const Json& from, std::string& value);
    template <class T, size_t count>
    static void take(const Json& from, std::array<T, count>& values) {
        if (from.is_array())
            for (size_t i = 0; i < std::min(count, from.size()); i++) take(from[i], values[i]);
    }
    const Json& object_;
};
