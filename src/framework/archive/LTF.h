#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace lussetBase::util {
class LTDateTime;
}

// A record that looks like the start of an ELF file, and the moment of creation as files carry it.
using LTF_HEADER = std::array<uint8_t, 64>;

LTF_HEADER LTF_init_header();
// Copies the header's fields when there is room for a whole one; answers their size, or 0.
size_t LTF_create_binary(const LTF_HEADER& header, void* out, size_t size);
// In big-endian order.
uint32_t LTF_create_timestamp(const lussetBase::util::LTDateTime& time);
