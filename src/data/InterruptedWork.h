#pragma once

#include <optional>
#include <string>

#include "data/Packing.h"
#include "data/SaveVersion.h"
#include "db/models/user/RecoverModel.h"
#include "framework/core/KorvelCommon.h"

// Work at the server that the next start goes on with, if the application dies meanwhile. A record
// with its fields tells which it was, or a single value.
template <class Value>
class InterruptedWork {
public:
    // Other versions of the application leave it alone, unless it has to outlive an update.
    enum class Lifetime { ThisVersion, AnyVersion };

    explicit constexpr InterruptedWork(RecoverModel::RECOVER_RECODE_IDX kind,
                                       Lifetime lifetime = Lifetime::ThisVersion)
        : m_kind(kind), m_lifetime(lifetime) {}

    // On a full disk it is kept only until the application ends.
    void keep(const Value& value) const {
        save(pack(Kept{value}), KorvelCommon::m_application_version);
    }
    // For what the player pays next: false, and nothing is kept, when the record could get lost.
    [[nodiscard]] bool keepForPayment(const Value& value) const {
        const bool isSafe = save(pack(Kept{value}), KorvelCommon::m_application_version);
        if (!isSafe) {
            clear();
        }
        return isSafe;
    }
    void clear() const { save("", ""); }

    bool exists() const {
        const RecoverModel record = RecoverModel::load(m_kind);
        return !record.data.empty() &&
               (m_lifetime == Lifetime::AnyVersion || SaveVersion::isCurrent(record.version));
    }
    // A record that can't be read is cleared.
    std::optional<Value> load() const {
        const std::string data = RecoverModel::load(m_kind).data;
        if (data.empty()) {
            return std::nullopt;
        }
        const std::optional<Kept> kept = unpack<Kept>(data);
        if (!kept) {
            clear();
            return std::nullopt;
        }
        return kept->value;
    }

private:
    // Records are kept as they are, single values as a list of one.
    struct Kept {
        Value value{};

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            if constexpr (IsRecord<Value>) {
                Value::fields(self.value, field);
            } else {
                field(self.value);
            }
        }
    };

    bool save(const std::string& data, const std::string& version) const {
        RecoverModel record{m_kind};
        record.data = data;
        record.version = version;
        return record.save(true);
    }

    RecoverModel::RECOVER_RECODE_IDX m_kind;
    Lifetime m_lifetime;
};
