/*
 * Keeps a fight of the arena under one recovery entry and reads it back in two ways: as a whole
 * record, or only as the number and type it begins with. load() gives back whole records and
 * clears one whose values can't be right. putAwayOthers() uses the short form to save the number
 * of a fight that can't be continued.
 */
#include "data/arena/ArenaFightRecord.h"

#include "data/InterruptedWork.h"
#include "data/arena/FightKind.h"

namespace {

constexpr InterruptedWork<ArenaFightRecord> kFight(RecoverModel::ZUROVEZ_ERARO_BATTLE);

// What the records of all versions begin with.
struct Beginning {
    int64_t number = 0;
    int type = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.number, self.type);
    }
};
constexpr InterruptedWork<Beginning> kAnyFight(RecoverModel::ZUROVEZ_ERARO_BATTLE);

bool isKnown(int type) {
    return type >= static_cast<int>(FightType::Computer) &&
           type <= static_cast<int>(FightType::Event);
}

}  // namespace

bool ArenaFightRecord::isValid() const {
    // Number 0 passes, since a fight is kept before the server has opened it, and so does deck -1.
    return isKnown(type) && number >= 0 && deck >= -1;
}

std::optional<ArenaFightRecord> ArenaFightRecord::load() {
    auto fight = kFight.exists() ? kFight.load() : std::nullopt;
    if (fight && !fight->isValid()) {
        clear();
        fight.reset();
    }
    return fight;
}

void ArenaFightRecord::keep() const {
    kFight.keep(*this);
}

void ArenaFightRecord::clear() {
    kFight.clear();
}

void ArenaFightRecord::putAwayOthers() {
    if (!RecoverModel::load(RecoverModel::ZUROVEZ_ERARO_BATTLE).data.empty() && !kFight.exists()) {
        const auto fight = kAnyFight.load();
        // The type is checked before the cast, as it comes from a foreign record. A fight with
        // number 0 was never opened, so there is nothing to note for it.
        if (fight && fight->number > 0 && isKnown(fight->type)) {
            const auto home = FightKind::of(static_cast<FightType>(fight->type)).home;
            if (home) {
                Settlement::setBrokenOff(*home, fight->number);
            }
        }
        // Comes after the number was noted, because the record is the source of it. It is cleared
        // even when nothing could be read from it.
        clear();
    }
    GrandPartyMatch::putAwayOthers();
}
