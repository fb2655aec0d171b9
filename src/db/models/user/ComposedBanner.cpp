/*
 * Converts the layers of a banner between the server's JSON and a compact text. packBanner()
 * writes each layer as a MessagePack array and encodes the whole in Base64; unpackBanner()
 * reverses that. No field names are stored, so both directions depend on the same order of fields.
 * The character lookup unpacks the text of each notice and collects the distinct ids.
 */
#include "db/models/user/ComposedBanner.h"

#include <bit>
#include <msgpack.hpp>
#include <span>

#include "db/models/user/AppInformationModel.h"
#include "framework/core/Base64.h"
#include "framework/core/ByteOrder.h"
#include "framework/json/ServerObject.h"

namespace {

constexpr uint32_t kFieldCount = 9;

void pack(msgpack::packer<msgpack::sbuffer>& packer, const std::string& text) {
    // The newer kind of texts is unknown to older versions of the game.
    packer.pack_v4raw(static_cast<uint32_t>(text.size()));
    packer.pack_v4raw_body(text.data(), static_cast<uint32_t>(text.size()));
}

// The library would write whole numbers as integers.
void pack(msgpack::sbuffer& buffer, float number) {
    // 0xca announces a 32-bit float in MessagePack, and its bytes follow highest first: 1.0
    // becomes ca 3f 80 00 00.
    std::string bytes = "\xca";
    appendBigEndian(bytes, std::bit_cast<uint32_t>(number));
    buffer.write(bytes.data(), bytes.size());
}

std::span<const msgpack::object> itemsOf(const msgpack::object& packed) {
    // The exception ends in unpackBanner(), which then returns no layers.
    if (packed.type != msgpack::type::ARRAY) {
        throw msgpack::type_error();
    }
    return {packed.via.array.ptr, packed.via.array.size};
}

// Fields that are missing at the end are empty.
AutoCreateBannerInfo readLayer(std::span<const msgpack::object> fields) {
    // Starts from zeros, not from the -1 and 1 that the struct has as defaults.
    AutoCreateBannerInfo layer{0, 0, 0, 0, {}, 0, 0, 0, 0};
    size_t next = 0;
    const auto read = [&](auto& field) {
        // Once the fields run out, the remaining reads do nothing: a layer of five fields keeps
        // its cut values at 0. Fields after the ninth are ignored, and one of the wrong type
        // throws.
        if (next < fields.size()) {
            fields[next++].convert(field);
        }
    };
    read(layer.x);
    read(layer.y);
    read(layer.characterId);
    read(layer.scale);
    read(layer.fileName);
    read(layer.cutX);
    read(layer.cutY);
    read(layer.cutWidth);
    read(layer.cutHeight);
    return layer;
}

}  // namespace

std::string packBanner(yajl_val layers) {
    const auto items = arrayItems(layers);
    if (items.empty()) {
        return {};
    }
    msgpack::sbuffer buffer;
    msgpack::packer<msgpack::sbuffer> packer(buffer);
    packer.pack_array(static_cast<uint32_t>(items.size()));
    for (const yajl_val item : items) {
        const ServerObject layer(item);
        const auto packNumber = [&](const char* name) {
            packer.pack(static_cast<int>(layer.integer(name, -1)));
        };
        const yajl_val scale = layer.member("scale");
        // Has to equal the number of values packed below, or the reader would take the next
        // layer's data for this one's.
        packer.pack_array(kFieldCount);
        packNumber("x");
        packNumber("y");
        packNumber("character_id");
        // Goes straight into the buffer under the packer. The packer holds nothing back, so the
        // fields stay in order.
        pack(buffer, YAJL_IS_NUMBER(scale) ? static_cast<float>(YAJL_GET_DOUBLE(scale)) : 1);
        pack(packer, layer.text("image_file"));
        packNumber("cut_x");
        packNumber("cut_y");
        packNumber("cut_width");
        packNumber("cut_height");
    }
    return encodeBase64({buffer.data(), buffer.size()});
}

std::vector<AutoCreateBannerInfo> unpackBanner(const std::string& packed) try {
    const std::string bytes = decodeBase64(packed);
    if (bytes.empty()) {
        return {};
    }
    const size_t most = bytes.size();
    // An element takes at least one byte, so the text's size bounds every count. A damaged length
    // cannot ask for more than that.
    const msgpack::unpack_limit limit(most, most, most, most, most, 3);
    const auto handle = msgpack::unpack(bytes.data(), bytes.size(), nullptr, nullptr, limit);
    std::vector<AutoCreateBannerInfo> layers;
    // The objects point into memory that handle owns, so it must live until the layers are copied.
    for (const msgpack::object& layer : itemsOf(handle.get())) {
        layers.push_back(readLayer(itemsOf(layer)));
    }
    return layers;
} catch (const std::exception&) {
    return {};
}

std::set<int64_t> getBannerCharacters(const std::vector<AppInformationModel>& notices) {
    std::set<int64_t> ids;
    for (const AppInformationModel& notice : notices) {
        for (const AutoCreateBannerInfo& layer : unpackBanner(notice.autoCreateBannerInfo)) {
            if (layer.characterId != -1) {
                ids.insert(layer.characterId);
            }
        }
    }
    return ids;
}

std::set<int64_t> getBannerCharacters() {
    std::vector<AppInformationModel> notices = AppInformationModel::getAppInformations();
    std::erase_if(notices, [](const AppInformationModel& notice) { return notice.category != 0; });
    return getBannerCharacters(notices);
}
