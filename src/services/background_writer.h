// Writes files on a thread of its own, so that the game needn't wait. When several jobs wait, only the newest is run.
#pragma once
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

class BackgroundWriter {
public:
    ~BackgroundWriter();
    /// Hands over a job, which returns whether it wrote everything. It runs on another thread, so it must work on
    /// copies.
    void write(std::function<bool()> job);
    /// Waits until every job is done. False when the last one failed.
    bool finish();
    bool failed();  ///< did the last finished job fail?

private:
    void work();
    std::mutex lock_;
    std::condition_variable changed_;
    std::function<bool()> waiting_;
    bool writing_ = false, ended_ = false, good_ = true;
    std::thread thread_;
};
