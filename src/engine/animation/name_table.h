// Gives numbers to a fixed set of names, because parameters and states are looked up thousands of times a frame.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class NameTable {
public:
    /// -1 for a name that isn't known.
    int find(std::string_view name) const {
        for (uint32_t slot = slotOf(name);; slot++) {
            int number = slots_[slot % size];
            if (number < 0 || isSame(names_[size_t(number)], name)) return number;
        }
    }
    int add(std::string_view name) {
        int known = find(name);
        if (known >= 0) return known;
        uint32_t slot = slotOf(name);
        while (slots_[slot % size] >= 0) slot++;
        names_.emplace_back(name);
        return slots_[slot % size] = int16_t(names_.size() - 1);
    }
    const std::string& operator[](int number) const { return names_[size_t(number)]; }
    int count() const { return int(names_.size()); }

private:
    static constexpr uint32_t size = 1024;  ///< several times the number of names, so that most look-ups take one step
    /// Compares letter by letter. Names are short, and hundreds are looked up in a frame: this is faster than the
    /// library's comparison.
    static bool isSame(const std::string& known, std::string_view name) {
        if (known.size() != name.size()) return false;
        for (size_t i = 0; i < name.size(); i++)
            if (known[i] != name[i]) return false;
        return true;
    }
    static uint32_t slotOf(std::string_view name) {
        if (name.empty()) return 0;
        auto letter = [&](size_t i) { return uint32_t(uint8_t(name[i])); };
        return uint32_t(name.size()) * 131 + letter(0) * 7 + letter(name.size() / 2) * 31 +
               letter(name.size() - 1) * 61;
    }
    std::array<int16_t, size> slots_ = [] {
        std::array<int16_t, size> none;
        none.fill(-1);
        return none;
    }();
    std::vector<std::string> names_;
};
