/*
 * Decodes a JPEG XR file into RGBA pixels through the JXRGlue library. The bytes become a stream,
 * the stream feeds a decoder, and a converter on top of it delivers grey, RGB or RGBA pixels,
 * which are then spread to four bytes each. Owned pointers release converter, decoder and factory
 * in reverse order of creation. The picture is written only at the end, so a failure leaves it
 * untouched.
 */
#include <algorithm>
#include <memory>

#include "engine/ImageDecoders.h"

// What the library was built with.
#define __ANSI__
#define DISABLE_PERF_MEASUREMENT
extern "C" {
#include <JXRGlue.h>
}
#undef max
#undef min

namespace engine {
namespace {

// The library's objects free themselves by a function of their own.
template <class Object>
struct Release {
    void operator()(Object* object) const { object->Release(&object); }
};
template <class Object>
using Owned = std::unique_ptr<Object, Release<Object>>;

// The create functions hand out an object through their last argument and report failure by a
// negative code; then nothing is owned.
template <class Object, class Create, class... Arguments>
Owned<Object> make(Create create, Arguments... arguments) {
    Object* object = nullptr;
    const ERR result = create(arguments..., &object);
    return Owned<Object>(result < 0 ? nullptr : object);
}

// The GUID is the key of a forward lookup, which fills in the rest, such as bit depth and bits per
// unit.
bool lookUp(const PKPixelFormatGUID& format, PKPixelInfo& info) {
    info = {};
    info.pGUIDPixFmt = &format;
    return PixelFormatLookup(&info, LOOKUP_FORWARD) >= 0;
}

// The three choices take 4, 1 and 3 bytes a pixel, the sizes that expand tells apart.
const PKPixelFormatGUID& chooseOutput(const PKPixelInfo& source) {
    if (source.grBit & PK_pixfmtHasAlpha) {
        return GUID_PKPixelFormat32bppRGBA;
    }
    return source.cfColorFormat == Y_ONLY ? GUID_PKPixelFormat8bppGray : GUID_PKPixelFormat24bppRGB;
}

// Rows stand as far apart as the wider of both formats needs.
void expand(const std::vector<uint8_t>& pixels, size_t stride, size_t bytesPerPixel,
            Image::Decoded& picture) {
    picture.rgba.resize(size_t{4} * picture.width * picture.height);
    uint8_t* target = picture.rgba.data();
    for (int y = 0; y < picture.height; ++y) {
        const uint8_t* source = pixels.data() + y * stride;
        for (int x = 0; x < picture.width; ++x, target += 4, source += bytesPerPixel) {
            // One grey value fills red, green and blue: 200 becomes 200, 200, 200, 255.
            if (bytesPerPixel == 1) {
                std::fill_n(target, 3, *source);
            } else {
                std::copy_n(source, 3, target);
            }
            target[3] = bytesPerPixel == 4 ? source[3] : 255;
        }
    }
}

}  // namespace

bool decodeJpegXr(std::string_view data, Image::Decoded& picture) {
    const auto codecs = make<PKCodecFactory>(
        [](PKCodecFactory** factory) { return PKCreateCodecFactory(factory, WMP_SDK_VERSION); });
    if (!codecs) {
        return false;
    }
    WMPStream* stream = nullptr;
    // The library only reads from it.
    if (CreateWS_Memory(&stream, const_cast<char*>(data.data()), data.size()) < 0) {
        return false;
    }
    const auto decoder = make<PKImageDecode>([&](PKImageDecode** decode) {
        return codecs->CreateCodec(&IID_PKImageWmpDecode, reinterpret_cast<void**>(decode));
    });
    if (!decoder || decoder->Initialize(decoder.get(), stream) < 0) {
        stream->Close(&stream);
        return false;
    }
    // From here the decoder closes the stream when it is released; a failure before this has to
    // close it by hand.
    decoder->fStreamOwner = 1;

    PKPixelFormatGUID sourceFormat;
    PKPixelInfo source;
    PKPixelInfo output;
    I32 width = 0;
    I32 height = 0;
    // The order counts: the sides are known to be positive before they are cast to size_t below,
    // and lookUp fills source before its fields are read.
    if (decoder->GetSize(decoder.get(), &width, &height) < 0 || width < 1 || height < 1 ||
        width > Image::kMaxSide || height > Image::kMaxSide ||
        decoder->GetPixelFormat(decoder.get(), &sourceFormat) < 0 ||
        !lookUp(sourceFormat, source) || source.bdBitDepth == BD_1 ||
        !lookUp(chooseOutput(source), output)) {
        return false;
    }
    // The decoder orders the channels of 8-bit pictures as asked; the converter narrows others.
    if (source.bdBitDepth == BD_8) {
        decoder->guidPixFormat = *output.pGUIDPixFmt;
        decoder->WMP.wmiI.cBitsPerUnit = output.cbitUnit;
    }
    decoder->WMP.wmiSCP.uAlphaMode = 2;
    decoder->WMP.wmiI.bRGB = 1;

    const auto converter = make<PKFormatConverter>(codecs->CreateFormatConverter);
    if (!converter ||
        converter->Initialize(converter.get(), decoder.get(), nullptr, *output.pGUIDPixFmt) < 0) {
        return false;
    }
    const size_t bitsPerPixel = std::max(source.cbitUnit, output.cbitUnit);
    // Rounded up to whole bytes. A 48-bit source of width 10 going to 24 bits gets (480 + 7) / 8 =
    // 60 bytes a row, of which expand reads 30.
    const size_t stride = (bitsPerPixel * static_cast<size_t>(width) + 7) / 8;
    std::vector<uint8_t> pixels(stride * static_cast<size_t>(height));
    const PKRect whole{0, 0, width, height};
    if (converter->Copy(converter.get(), &whole, pixels.data(), static_cast<U32>(stride)) < 0) {
        return false;
    }
    picture.width = width;
    picture.height = height;
    expand(pixels, stride, output.cbitUnit / 8, picture);
    return true;
}

}  // namespace engine
