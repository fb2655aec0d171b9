/*
 * Holds a picture as RGBA bytes, taken from encoded data, raw pixels or something drawn, and
 * writes it out as PNG. For encoded data a format name picks the decoder from one table, and the
 * result is kept only if its sides and byte count agree. Drawings are divided by alpha on the way
 * in, and a flag keeps multiplyByAlpha() from multiplying twice.
 */
#include "engine/Image.h"

#include <png.h>

#include <algorithm>
#include <cctype>

#include "engine/FileUtils.h"
#include "engine/ImageDecoders.h"
#include "framework/core/Log.h"
#include "framework/core/SafeFile.h"

namespace engine {
namespace {

// Names are in lower case, as they are compared with lowered text. Their order counts in
// formatOf(): "a.png.jpg" is taken as png, which stands first.
constexpr struct Format {
    std::string_view name;
    bool (*decode)(std::string_view data, Image::Decoded& picture);
} kFormats[] = {{"png", decodePng},   {"jpg", decodeJpeg}, {"jpeg", decodeJpeg},
                {"tiff", decodeTiff}, {"tif", decodeTiff}, {"jxr", decodeJpegXr},
                {"wdp", decodeJpegXr}};

// tolower() is undefined for negative values, hence the unsigned char.
std::string lowerCase(std::string_view text) {
    std::string lower(text);
    std::transform(lower.begin(), lower.end(), lower.begin(),
                   [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    return lower;
}

// The first format whose extension stands anywhere in the name.
std::string_view formatOf(std::string_view fileName) {
    const std::string lower = lowerCase(fileName);
    const auto* const found = std::ranges::find_if(kFormats, [&lower](const Format& format) {
        return lower.find('.' + std::string(format.name)) != std::string::npos;
    });
    return found == std::end(kFormats) ? "png" : found->name;
}

}  // namespace

Image* Image::createFromFile(const std::string& name) {
    return makeBy<Image>(&Image::initWithFile, name);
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
    // Rows are swapped from the outside in: of 5 rows, 0 and 4, then 1 and 3, and the middle one
    // stays. The bytes must already fill width * height pixels, as this runs before their number
    // is checked.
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
    const auto* const found =
        std::ranges::find(kFormats, std::string_view(lowerCase(format)), &Format::name);
    Decoded picture;
    return found != std::end(kFormats) && found->decode(data, picture) && init(std::move(picture));
}

bool Image::init(Decoded picture) {
    // Checked before the move, so a refused picture leaves the old one in place. A picture of 2 x
    // 3 needs 24 bytes; size_t keeps the product from being computed in int.
    if (picture.width <= 0 || picture.height <= 0 || picture.width > kMaxSide ||
        picture.height > kMaxSide ||
        picture.rgba.size() != size_t(picture.width) * picture.height * 4) {
        return false;
    }
    m_picture = std::move(picture);
    return true;
}

void Image::multiplyByAlpha() {
    if (!isMultiplied()) {
        engine::multiplyByAlpha(m_picture.rgba);
        m_isMultiplied = true;
    }
}

bool Image::saveToPng(const std::string& path) const {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = getWidth();
    png.height = getHeight();
    png.format = PNG_FORMAT_RGBA;
    std::string data;
    // The macro gives an upper bound; writing then sets size to the bytes used, and only those
    // reach the file, provided that encoding succeeded.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    data.resize(size);
    return png_image_write_to_memory(&png, data.data(), &size, 0, getPixels().data(), 0, nullptr) &&
           writeFileSafely(path, std::string_view(data).substr(0, size));
}

}  // namespace engine
