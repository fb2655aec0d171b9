// Built with their sources, since the rest of the engine isn't needed.
#include "engine/ImageDecoders.cpp"
#include "engine/TileMapReader.cpp"

// The input: the kind of file, then its bytes.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size == 0) {
        return 0;
    }
    const std::string_view file(reinterpret_cast<const char*>(data + 1), size - 1);
    engine::Image::Decoded picture;
    switch (data[0] % 4) {
    case 0: engine::decodePng(file, picture); break;
    case 1: engine::decodeJpeg(file, picture); break;
    case 2: engine::decodeTiff(file, picture); break;
    case 3: engine::readTileMap(file); break;
    }
    return 0;
}
