/*
 * Wraps the application's version in a one-element MessagePack array and then Base64; stored text
 * counts as current when it equals that mark or the bare version.
 */
#include "data/SaveVersion.h"

#include <msgpack.hpp>

#include "framework/core/Base64.h"
#include "framework/core/KorvelCommon.h"

std::string SaveVersion::pack() {
    const std::string& version = KorvelCommon::m_application_version;
    msgpack::sbuffer buffer;
    msgpack::packer<msgpack::sbuffer> packer(buffer);
    // A changed layout would make stored marks of this same version fail the comparison.
    packer.pack_array(1);
    packer.pack_v4raw(static_cast<uint32_t>(version.size()));
    packer.pack_v4raw_body(version.data(), static_cast<uint32_t>(version.size()));
    return encodeBase64({buffer.data(), buffer.size()});
}

bool SaveVersion::isCurrent(const std::string& stored) {
    return stored == KorvelCommon::m_application_version || stored == pack();
}
