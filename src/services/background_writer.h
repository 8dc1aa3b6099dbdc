// Writes beside the game. Of several versions that wait, only the newest is written.
#pragma once
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

class BackgroundWriter {
public:
    ~BackgroundWriter();
    /// `job` says whether it wrote all. It runs on a thread of its own, so it works on copies.
    void write(std::function<bool()> job);
    /// Until nothing waits any more; false when the last write failed.
    bool finish();
    bool failed();  ///< the last one that was written, or was to be

private:
    void work();
    std::mutex lock_;
    std::condition_variable changed_;
    std::function<bool()> waiting_;
    bool writing_ = false, ended_ = false, good_ = true;
    std::thread thread_;
};
