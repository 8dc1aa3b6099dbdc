// Everything that is said, floats up or stands on the game's lines, each text once: how one reads a language through.
#pragma once
#include <cstdio>
#include <set>
#include <string>

class Character;

class Transcript {
public:
    bool begin(const std::string& file);
    /// After each frame.
    void frame();
    ~Transcript();

private:
    void note(const char* where, const std::string& text, const Character* speaker = nullptr);
    FILE* file_ = nullptr;
    std::set<std::string> noted_;  ///< without their numbers
};
