// Writes down what everybody does every ten minutes of the game, for studies of a whole day.
#pragma once
#include <cstdint>
#include <cstdio>
#include <string>

class Census {
public:
    /// `until` is a day and a time: "1:07:00". False if it can't be read.
    bool begin(const std::string& file, const std::string& until);
    /// Call before each frame. Starts a game as soon as the title is ready. False when the end time is reached.
    bool frame();
    /// Prints the game's speed and the checksum.
    void report() const;
    /// A number that is equal for two games in which the same things happened.
    static uint64_t checksum();
    ~Census();

private:
    void count() const;
    FILE* file_ = nullptr;
    double until_ = -1;  ///< in seconds since the first midnight
    double counted_ = -1;
    double began_ = 0, last_ = 0, worst_ = 0;  ///< in seconds of processor time
    int worstClock_ = 0;
    double from_ = 0;  ///< frame time at the start
};
