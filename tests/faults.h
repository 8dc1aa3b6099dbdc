// Faults that a test causes on purpose. Any other fault fails the running test (see main.cpp).
#pragma once
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/log.h"

/// Collects reported faults while it exists.
class ExpectedFaults {
public:
    ExpectedFaults() {
        before_ = setFaultReader([this](const std::string& line) {
            std::lock_guard hold(lock_);
            lines_.push_back(line);
        });
    }
    ~ExpectedFaults() { setFaultReader(before_); }
    ExpectedFaults(const ExpectedFaults&) = delete;
    ExpectedFaults& operator=(const ExpectedFaults&) = delete;

    /// The number of faults since the last call.
    size_t count() {
        std::lock_guard hold(lock_);
        size_t all = lines_.size();
        lines_.clear();
        return all;
    }

private:
    std::mutex lock_;
    std::vector<std::string> lines_;
    FaultReader before_;
};
