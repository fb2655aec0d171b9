#include "framework/json/KeyPath.h"

#include <charconv>

namespace lussetBase::Data {

namespace {

constexpr int kLargestIndex = 65535;

}  // namespace

std::vector<KeyStep> split_keypath(std::string_view path) {
    std::vector<KeyStep> steps;
    while (!path.empty()) {
        KeyStep step;
        size_t end;
        if (path.front() == '[') {
            end = path.find(']');
            const char* const last = path.data() + std::min(end, path.size());
            const auto [stop, error] = std::from_chars(path.data() + 1, last, step.index);
            if (end == std::string_view::npos || error != std::errc() || stop != last ||
                step.index < 0 || step.index > kLargestIndex) {
                return {};
            }
            ++end;
        } else {
            end = std::min(path.find_first_of(".["), path.size());
            step.name = path.substr(0, end);
        }
        steps.push_back(std::move(step));
        path.remove_prefix(end);
        if (path.starts_with('.')) {
            path.remove_prefix(1);
        }
    }
    return steps;
}

}  // namespace lussetBase::Data
