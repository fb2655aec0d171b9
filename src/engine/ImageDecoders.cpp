/*
 * Turns PNG, JPEG and TIFF bytes into top-down RGBA pixels, and converts pixels between plain and
 * alpha-multiplied colours. Each decoder opens its library on the bytes in memory, has a shared
 * helper check the size and allocate, and only then lets the library fill the buffer. A failure
 * after that leaves a partly written picture, so its contents count only when the answer is true.
 */
#include "engine/ImageDecoders.h"

#include <csetjmp>
#include <cstdio>
#include <cstring>

// This one needs <cstdio> before it.
#include <jpeglib.h>
#include <png.h>
#include <tiffio.h>

namespace engine {
namespace {

// Makes room for a picture of that size; false when nobody should have to bear it.
bool reserve(Image::Decoded& picture, uint32_t width, uint32_t height) {
    // The check comes first, so the casts below fit an int and the buffer never exceeds 4096 *
    // 4096 * 4 bytes, which is 64 MiB.
    if (width == 0 || height == 0 || width > Image::kMaxSide || height > Image::kMaxSide) {
        return false;
    }
    picture.width = static_cast<int>(width);
    picture.height = static_cast<int>(height);
    picture.rgba.resize(size_t(width) * height * 4);
    return true;
}

// The manager stands first, so the pointer that libjpeg hands to error_exit can be cast back to
// the whole struct.
struct JpegErrors {
    jpeg_error_mgr manager;
    std::jmp_buf jump;
};

// libjpeg must not get control back from error_exit, so a fatal error jumps to setjmp and ends as
// false. The decompressor belongs to the caller, which destroys it after either way out.
bool readJpeg(jpeg_decompress_struct& jpeg, std::string_view data, Image::Decoded& picture) {
    JpegErrors errors;
    jpeg.err = jpeg_std_error(&errors.manager);
    errors.manager.output_message = [](j_common_ptr) {};
    errors.manager.error_exit = [](j_common_ptr info) {
        std::longjmp(reinterpret_cast<JpegErrors*>(info->err)->jump, 1);
    };
    // Nothing with a destructor may live between here and the jump.
    if (setjmp(errors.jump)) {
        return false;
    }
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(data.data()), data.size());
    jpeg_read_header(&jpeg, TRUE);
    if (!reserve(picture, jpeg.image_width, jpeg.image_height)) {
        return false;
    }
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = &picture.rgba[size_t(jpeg.output_scanline) * jpeg.output_width * 4];
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    // A cut file is filled up with grey and only warned about.
    return jpeg.err->num_warnings == 0;
}

// A file in memory, as the TIFF library reads it.
struct MemoryFile {
    std::string_view data;
    toff_t position = 0;
};

// Near the end it gives fewer bytes than asked: with 100 bytes, position 90 and size 20 it copies
// 10. Past the end it gives 0.
tmsize_t readMemory(thandle_t handle, void* buffer, tmsize_t size) {
    auto& file = *static_cast<MemoryFile*>(handle);
    const toff_t left = file.position < file.data.size() ? file.data.size() - file.position : 0;
    const toff_t count = std::min<toff_t>(left, size);
    std::memcpy(buffer, file.data.data() + file.position, count);
    file.position += count;
    return static_cast<tmsize_t>(count);
}

// The offset is unsigned, so a step back arrives as a huge number and the sum wraps round to the
// right place. A position past the end is accepted.
toff_t seekMemory(thandle_t handle, toff_t offset, int origin) {
    auto& file = *static_cast<MemoryFile*>(handle);
    const toff_t base = origin == SEEK_CUR   ? file.position
                        : origin == SEEK_END ? file.data.size()
                                             : 0;
    return file.position = base + offset;
}

}  // namespace

bool decodePng(std::string_view data, Image::Decoded& picture) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, data.data(), data.size())) {
        return false;
    }
    picture.hasAlpha = png.format & PNG_FORMAT_FLAG_ALPHA;
    png.format = PNG_FORMAT_RGBA;
    const bool isRead = reserve(picture, png.width, png.height) &&
                        png_image_finish_read(&png, nullptr, picture.rgba.data(), 0, nullptr);
    png_image_free(&png);
    return isRead;
}

bool decodeJpeg(std::string_view data, Image::Decoded& picture) {
    jpeg_decompress_struct jpeg{};
    picture.hasAlpha = false;
    const bool isRead = readJpeg(jpeg, data, picture);
    jpeg_destroy_decompress(&jpeg);
    return isRead;
}

bool decodeTiff(std::string_view data, Image::Decoded& picture) {
    TIFFSetErrorHandler(nullptr);
    TIFFSetWarningHandler(nullptr);
    MemoryFile file{data};
    TIFF* tiff = TIFFClientOpen(
        "picture", "rm", &file, readMemory, [](thandle_t, void*, tmsize_t) { return tmsize_t{0}; },
        seekMemory, [](thandle_t) { return 0; },
        [](thandle_t handle) { return toff_t{static_cast<MemoryFile*>(handle)->data.size()}; },
        [](thandle_t, void**, toff_t*) { return 0; }, [](thandle_t, void*, toff_t) {});
    if (!tiff) {
        return false;
    }
    // A tag that cannot be read leaves its side at 0, which reserve refuses.
    uint32_t width = 0;
    uint32_t height = 0;
    TIFFGetField(tiff, TIFFTAG_IMAGEWIDTH, &width);
    TIFFGetField(tiff, TIFFTAG_IMAGELENGTH, &height);
    const bool isRead = reserve(picture, width, height) &&
                        TIFFReadRGBAImageOriented(tiff, width, height,
                                                  reinterpret_cast<uint32_t*>(picture.rgba.data()),
                                                  ORIENTATION_TOPLEFT, 1);
    TIFFClose(tiff);
    // The library returns colours multiplied by alpha, while a decoded picture holds plain ones.
    divideByAlpha(picture.rgba);
    return isRead;
}

void multiplyByAlpha(std::vector<uint8_t>& rgba) {
    for (size_t i = 0; i < rgba.size(); i += 4) {
        const unsigned alpha = rgba[i + 3];
        for (size_t channel = i; channel < i + 3; ++channel) {
            // Adding 127 rounds to the nearest: 200 at alpha 128 gives 25727 / 255 = 100.
            rgba[channel] = static_cast<uint8_t>((rgba[channel] * alpha + 127) / 255);
        }
    }
}

// Undoes the multiplication but for rounding: 100 at alpha 128 gives 25500 / 128 = 199. A colour
// above its alpha is capped at 255, and alpha 0 leaves the colours as they are.
void divideByAlpha(std::vector<uint8_t>& rgba) {
    for (size_t i = 0; i + 3 < rgba.size(); i += 4) {
        const int alpha = rgba[i + 3];
        for (size_t channel = i; alpha > 0 && channel < i + 3; ++channel) {
            rgba[channel] = static_cast<uint8_t>(std::min(rgba[channel] * 255 / alpha, 255));
        }
    }
}

}  // namespace engine
