// Writes down every text that is said or shown in the game, once each, for proofreading a language.
#pragma once
#include <cstdio>
#include <set>
#include <string>

class Character;

class Transcript {
public:
    bool begin(const std::string& file);
    /// Call after each frame.
    void frame();
    ~Transcript();

private:
    void note(const char* where, const std::string& text, const Character* speaker = nullptr);
    FILE* file_ = nullptr;
    std::set<std::string> noted_;  ///< texts without their numbers
};
