/*
 * Collects the pieces in order; a read error throws away what was gathered, while a stream already
 * at its end gives an empty string.
 */
#include "framework/core/Stream.h"

namespace lussetBase::IO {

std::optional<std::string> readWhole(Stream& stream) {
    std::string contents;
    const bool isWhole = readPieces(stream, [&contents](std::string_view piece) {
        contents += piece;
        return true;
    });
    return isWhole ? std::optional(std::move(contents)) : std::nullopt;
}

}  // namespace lussetBase::IO
