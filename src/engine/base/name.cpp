/*
 * Keeps one entry for each different text, so that equal names share a pointer.
 */
#include "engine/base/name.h"

#include <memory>
#include <unordered_map>

namespace {
std::unordered_map<std::string_view, std::unique_ptr<Name::Entry>>& table() {
    // Never freed, so that it outlives every static object.
    static auto* all = new std::unordered_map<std::string_view, std::unique_ptr<Name::Entry>>;
    return *all;
}
}  // namespace

Name::Name(std::string_view text) {
    // The empty name has an entry outside the table, so `known("")` doesn't find it.
    static Entry* nameless = new Entry;
    if (text.empty()) {
        entry_ = nameless;
        return;
    }
    auto found = table().find(text);
    if (found == table().end()) {
        auto entry = std::make_unique<Entry>();
        entry->text = text;
        // The key must view the entry's own text, which stays in place on the heap; the caller's
        // text may be gone soon.
        std::string_view key = entry->text;
        found = table().emplace(key, std::move(entry)).first;
    }
    entry_ = found->second.get();
}

const Name::Entry* Name::known(std::string_view text) {
    auto found = table().find(text);
    return found == table().end() ? nullptr : found->second.get();
}
