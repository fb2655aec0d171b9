#pragma once

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <ranges>
#include <string>

// The seeds that a program is to play, from its arguments [SEED [NUMBER]], and their faults.
struct Seeds {
    Seeds(int count, char** arguments, uint32_t numberUnlessTold)
        : first(count > 1 ? read(arguments[1]) : 1),
          number(count > 2 ? read(arguments[2]) : numberUnlessTold) {
        // Each line is seen at once, also in a file.
        std::setvbuf(stdout, nullptr, _IOLBF, 0);
    }
    auto all() const { return std::views::iota(first, first + number); }
    void tell(uint32_t seed, const std::string& fault) {
        if (!fault.empty()) {
            ++faults;
            std::printf("%u: %s\n", seed, fault.c_str());
        }
    }

    const uint32_t first;
    const uint32_t number;
    int faults = 0;

private:
    static uint32_t read(const char* text) {
        return static_cast<uint32_t>(std::strtoul(text, nullptr, 10));
    }
};
