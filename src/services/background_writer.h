// Writes a file beside the game. Of several versions that wait, only the newest is written.
#pragma once
#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>

class BackgroundWriter {
public:
    ~BackgroundWriter();
    void write(std::string path, std::string content);
    /// Until nothing waits any more; false when the last write failed.
    bool finish();
    bool failed();  ///< the last one that was written, or was to be

private:
    void work();
    std::mutex lock_;
    std::condition_variable changed_;
    std::string path_, content_;
    bool waiting_ = false, writing_ = false, ended_ = false, good_ = true;
    std::thread thread_;
};
