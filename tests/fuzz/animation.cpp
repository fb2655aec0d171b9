#include "framework/ui/animation/LTSSBinaryLoader.cpp"

// No storage stands behind it here.
bool engine::FileUtils::read(const std::string&, std::string&) {
    return false;
}

// Whatever loads can be drawn: every index of it leads somewhere.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string_view bytes(reinterpret_cast<const char*>(data), size);
    const auto loader = LTSSBinaryLoader::loadFromBinary(bytes);
    if (!loader) {
        return 0;
    }
    const LTSSData& animation = *loader->getSSData();
    animation.frames.at(0);
    for (const LTSSFrameData& frame : animation.frames) {
        for (const LTSSPartFrameData& part : frame.parts) {
            const int image = animation.parts.at(part.part).image;
            if (image != LTSSPartData::NO_IMAGE) {
                loader->getImageFiles().at(image);
            }
        }
    }
    return 0;
}
