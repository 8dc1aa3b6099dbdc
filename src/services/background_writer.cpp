#include "services/background_writer.h"

#include "engine/files/save_file.h"

BackgroundWriter::~BackgroundWriter() {
    {
        std::lock_guard hold(lock_);
        ended_ = true;
    }
    changed_.notify_all();
    if (thread_.joinable()) thread_.join();
}

void BackgroundWriter::write(std::string path, std::string content) {
    {
        std::lock_guard hold(lock_);
        path_ = std::move(path);
        content_ = std::move(content);
        waiting_ = true;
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
        std::string path = std::move(path_), content = std::move(content_);
        waiting_ = false;
        writing_ = true;
        hold.unlock();
        bool good = files::writeSafely(path, content);
        hold.lock();
        good_ = good;
        writing_ = false;
        changed_.notify_all();
    }
}
