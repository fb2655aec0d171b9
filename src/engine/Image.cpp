#include "engine/Image.h"

#include <png.h>

#include <algorithm>
#include <cctype>
#include <mutex>

#include "engine/FileUtils.h"
#include "engine/ImageDecoders.h"
#include "framework/core/Log.h"
#include "framework/core/SafeFile.h"

namespace engine {
namespace {

struct Format {
    std::string name;
    Image::Decoder decoder;
};

// Pictures are decoded on several threads.
struct Formats {
    std::mutex mutex;
    std::vector<Format> list{{"png", decodePng},
                             {"jpg", decodeJpeg},
                             {"jpeg", decodeJpeg},
                             {"tiff", decodeTiff},
                             {"tif", decodeTiff}};
};

Formats& formats() {
    static auto& known = *new Formats();
    return known;
}

std::string lowerCase(std::string_view text) {
    std::string lower(text);
    std::transform(lower.begin(), lower.end(), lower.begin(),
                   [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    return lower;
}

// The first format whose extension stands anywhere in the name.
std::string formatOf(std::string_view fileName) {
    const std::string lower = lowerCase(fileName);
    const std::lock_guard lock(formats().mutex);
    for (const Format& format : formats().list) {
        if (lower.find("." + format.name) != std::string::npos) {
            return format.name;
        }
    }
    return "png";
}

Image::Decoder decoderFor(std::string_view format) {
    const std::lock_guard lock(formats().mutex);
    for (const Format& known : formats().list) {
        if (known.name == format) {
            return known.decoder;
        }
    }
    return {};
}

}  // namespace

void Image::registerDecoder(std::string_view format, Decoder decoder) {
    const std::lock_guard lock(formats().mutex);
    std::erase_if(formats().list, [&](const Format& known) { return known.name == format; });
    formats().list.push_back({std::string(format), std::move(decoder)});
}

Image* Image::createFromFile(const std::string& name) {
    const auto image = Ref<Image>::adopt(new Image());
    return image->initWithFile(name) ? autoreleased(image) : nullptr;
}

Image* Image::createFromMemory(std::string_view data, std::string_view format) {
    return make<Image>(data, format);
}

Image* Image::createFromPixels(int width, int height, std::vector<uint8_t> rgba) {
    return make<Image>(Decoded{width, height, true, std::move(rgba)});
}

Image* Image::createFromDrawing(int width, int height, std::vector<uint8_t> rgba, bool isFlipped) {
    divideByAlpha(rgba);
    const size_t row = size_t(width) * 4;
    for (int y = 0; isFlipped && y < height / 2; ++y) {
        const auto upper = rgba.begin() + y * row;
        std::swap_ranges(upper, upper + row, rgba.begin() + (height - 1 - y) * row);
    }
    return createFromPixels(width, height, std::move(rgba));
}

bool Image::initWithFile(const std::string& name) {
    std::string data;
    if (!FileUtils::read(name, data)) {
        logMessage(LogLevel::Warning, "Image", "%s is missing", name.c_str());
        return false;
    }
    if (!init(data, formatOf(name))) {
        logMessage(LogLevel::Warning, "Image", "%s can't be read", name.c_str());
        return false;
    }
    return true;
}

bool Image::init(std::string_view data, std::string_view format) {
    const Decoder decode = decoderFor(lowerCase(format));
    Decoded picture;
    return decode && decode(data, picture) && init(std::move(picture));
}

bool Image::init(Decoded picture) {
    if (picture.width <= 0 || picture.height <= 0 || picture.width > kMaxSide ||
        picture.height > kMaxSide ||
        picture.rgba.size() != size_t(picture.width) * picture.height * 4) {
        return false;
    }
    m_picture = std::move(picture);
    return true;
}

bool Image::saveToPng(const std::string& path) const {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = getWidth();
    png.height = getHeight();
    png.format = PNG_FORMAT_RGBA;
    std::string data;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    data.resize(size);
    return png_image_write_to_memory(&png, data.data(), &size, 0, getPixels().data(), 0, nullptr) &&
           writeFileSafely(path, std::string_view(data).substr(0, size));
}

}  // namespace engine
