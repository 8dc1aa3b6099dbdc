// What everybody does, written down every ten minutes of the game: how one studies a day.
#pragma once
#include <cstdint>
#include <cstdio>
#include <string>

class Census {
public:
    /// `until` is "1:07:00", day and time; false when it isn't.
    bool begin(const std::string& file, const std::string& until);
    /// Before each frame. Starts play as soon as the title stands; false when the time has come.
    bool frame();
    /// How fast the game went, and the checksum.
    void report() const;
    /// A number that is the same whenever everything happened the same.
    static uint64_t checksum();
    ~Census();

private:
    void count() const;
    FILE* file_ = nullptr;
    double until_ = -1;  ///< seconds since the first midnight
    double counted_ = -1;
    double began_ = 0, last_ = 0, worst_ = 0;  ///< seconds of the processor
    int worstClock_ = 0;
    double from_ = 0;  ///< frame time
};
