#include "services/background_writer.h"

#include <utility>

#include "engine/base/log.h"

BackgroundWriter::~BackgroundWriter() {
    {
        std::lock_guard hold(lock_);
        ended_ = true;
    }
    changed_.notify_all();
    if (thread_.joinable()) thread_.join();
}

void BackgroundWriter::write(std::function<bool()> job) {
    {
        std::lock_guard hold(lock_);
        waiting_ = std::move(job);
    }
    if (!thread_.joinable()) thread_ = std::thread([this] { work(); });
    changed_.notify_all();
}

bool BackgroundWriter::finish() {
    std::unique_lock hold(lock_);
    changed_.wait(hold, [this] { return !waiting_ && !writing_; });
    return good_;
}

bool BackgroundWriter::failed() {
    std::lock_guard hold(lock_);
    return !good_;
}

void BackgroundWriter::work() {
    std::unique_lock hold(lock_);
    while (true) {
        changed_.wait(hold, [this] { return waiting_ || ended_; });
        if (!waiting_) return;
        std::function<bool()> job = std::exchange(waiting_, nullptr);
        writing_ = true;
        hold.unlock();
        bool good = false;
        try {
            good = job();
        } catch (const std::exception& error) {
            logFault(std::string("can't save: ") + error.what());
        }
        hold.lock();
        good_ = good;
        writing_ = false;
        changed_.notify_all();
    }
}
