#pragma once

#include <msgpack.hpp>
#include <optional>
#include <string>
#include <tuple>

#include "db/models/user/RecoverModel.h"
#include "framework/core/Base64.h"
#include "framework/core/KorvelCommon.h"

// Work at the server that the next start goes on with, if the application dies meanwhile. One value
// tells which it was.
template <class Value>
class InterruptedWork {
public:
    explicit constexpr InterruptedWork(RecoverModel::RECOVER_RECODE_IDX kind) : m_kind(kind) {}

    void keep(const Value& value) const {
        msgpack::sbuffer buffer;
        msgpack::pack(buffer, std::tuple(value));
        save(encodeBase64({buffer.data(), buffer.size()}), KorvelCommon::m_application_version);
    }
    void clear() const { save("", ""); }

    // Other versions of the application leave it alone.
    bool exists() const {
        return !RecoverModel::load(m_kind).data.empty() &&
               RecoverModel::eqVersion(m_kind, KorvelCommon::m_application_version);
    }
    // A record that can't be read is cleared.
    std::optional<Value> load() const {
        const std::string bytes = decodeBase64(RecoverModel::load(m_kind).data);
        // No list can be longer than the bytes that are there.
        const msgpack::unpack_limit limit(bytes.size(), bytes.size(), 0, 0, 0, 3);
        try {
            return std::get<0>(msgpack::unpack(bytes.data(), bytes.size(), nullptr, nullptr, limit)
                                   .get()
                                   .as<std::tuple<Value>>());
        } catch (const std::exception&) {
            clear();
            return std::nullopt;
        }
    }

private:
    void save(const std::string& data, const std::string& version) const {
        RecoverModel record{m_kind};
        record.data = data;
        record.version = version;
        record.save(true);
    }

    RecoverModel::RECOVER_RECODE_IDX m_kind;
};
