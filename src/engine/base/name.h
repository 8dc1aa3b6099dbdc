// Names are identity in this game: an item is what its object is called. They are stored once and compared as pointers.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class Object;

class Name {
public:
    struct Entry {
        std::string text;
        std::vector<Object*> bearers;  ///< objects of the scene that are called so, in no special order
    };

    Name() : Name(std::string_view()) {}
    Name(std::string_view text);
    Name(const char* text) : Name(std::string_view(text)) {}
    Name(const std::string& text) : Name(std::string_view(text)) {}

    const std::string& text() const { return entry_->text; }
    bool empty() const { return entry_->text.empty(); }
    bool contains(std::string_view part) const { return entry_->text.find(part) != std::string::npos; }
    bool startsWith(std::string_view start) const { return text().starts_with(start); }
    operator const std::string&() const { return entry_->text; }

    /// The name, if anything was ever called so. Look-ups use this: asking for a name that nobody has costs no memory.
    static const Entry* known(std::string_view text);
    Entry& entry() const { return *entry_; }

    friend bool operator==(Name a, Name b) { return a.entry_ == b.entry_; }
    friend bool operator==(Name a, std::string_view b) { return a.entry_->text == b; }
    friend bool operator==(Name a, const char* b) { return a.entry_->text == b; }
    friend bool operator==(Name a, const std::string& b) { return a.entry_->text == b; }
    friend std::string operator+(const std::string& a, Name b) { return a + b.text(); }
    friend std::string operator+(const char* a, Name b) { return a + b.text(); }
    friend std::string operator+(Name a, const char* b) { return a.text() + b; }

private:
    Entry* entry_;
};

template <>
struct std::hash<Name> {
    size_t operator()(Name name) const { return std::hash<const void*>()(&name.entry()); }
};
