/*
 * Keeps the voyage that is under way in memory and in the local store, and brings it back after a
 * restart. The first call of play() loads it; later changes to that same object outlast memory
 * only once save() has run. The map is stored under its own key, the rest as one packed record
 * marked with the application's version, which decides how much of it is read back. The class also
 * tells m_heldBack which jewels, points and stamina are still unseen, and renews these amounts
 * when it loads, saves, leaves the board or ends the play.
 */
#include "data/boardgame/BoardRecord.h"

#include "data/Packing.h"
#include "db/models/PhoneNote.h"
#include "db/models/StoredValue.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/QuestRecoverModel.h"
#include "db/models/user/RecoverModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "framework/core/KorvelCommon.h"

namespace {

// The map is large and seldom changes: it is kept beside the rest. Older records hold it
// themselves.
constexpr const char* kMapKey = "MAP_GAME_RECORD_MAP";

// Of a play that another version of the application has kept only this is read. While a branch is
// open, the server waits for the way under its transaction's id.
struct Skipped {};

// Takes a value of whatever type and does nothing with it, so that a place can be passed over even
// if its type has changed.
[[maybe_unused]] void unpackValue(const msgpack::object&, Skipped&) {}

struct OtherVersionsPlay {
    uint64_t userMapGameId = 0;
    uint64_t transactionId = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        // These count the places in BoardPlay::fields: seven stand before userMapGameId and
        // nineteen between it and transactionId, where a nested struct such as effects is one
        // place. A field put in ahead of transactionId there would make this read the wrong
        // values.
        constexpr int kBefore = 7;
        constexpr int kBetween = 19;
        Skipped skipped;
        const auto skip = [&](int count) {
            for (int i = 0; i < count; ++i) {
                field(skipped);
            }
        };
        skip(kBefore);
        field(self.userMapGameId);
        skip(kBetween);
        field(self.transactionId);
    }
};

int64_t countJewels(const std::vector<BoardReward>& rewards) {
    int64_t jewels = 0;
    for (const BoardReward& reward : rewards) {
        jewels += reward.kind == QuestResult::REWARD_JEWEL ? reward.quantity : 0;
    }
    return jewels;
}

}  // namespace

// Effects in force, hand, growth and intruder outlast a move and are left alone here.
void BoardPlay::clearMove() {
    steps = 0;
    lastKind = points = basePoints = 0;
    pointCoefficient = 0;
    pendingStatus = pendingValue = pendingDuration = 0;
    spotRewards.clear();
    pointRewards.clear();
    cardPoints = bossCardPoints = 0;
    cardCoefficient = 0;
}

BoardRecord& BoardRecord::getInstance() {
    static BoardRecord instance;
    return instance;
}

void BoardRecord::empty() {
    m_play = {};
    m_keptMap.clear();
    unseenStamina = 0;
    m_isLoaded = false;
    m_heldBack.letGo();
}

BoardPlay& BoardRecord::play() {
    if (!m_isLoaded) {
        // load() and holdBack() work on m_play directly; calling play() from load() would start
        // the loading over again.
        load();
        m_isLoaded = true;
        holdBack();
    }
    return m_play;
}

void BoardRecord::load() {
    const RecoverModel record = RecoverModel::load(RecoverModel::MAP_GAME);
    if (record.data.empty()) {
        return;
    }
    if (record.version != KorvelCommon::m_application_version) {
        if (const auto other = unpack<OtherVersionsPlay>(record.data);
            other && other->userMapGameId != 0) {
            // With needsSync set, the server is asked for all the rest, and these two ids are
            // enough to name the play to it.
            m_play.userMapGameId = other->userMapGameId;
            m_play.transactionId = other->transactionId;
            m_play.isStarted = m_play.needsSync = true;
            return;
        }
    } else if (auto play = unpack<BoardPlay>(record.data); play && play->userMapGameId != 0) {
        m_play = std::move(*play);
        if (m_play.map.empty()) {
            // A map found inside the record itself leaves m_keptMap empty, so the next save()
            // moves it to its own key.
            m_play.map = m_keptMap = StoredValue<std::string>(kMapKey)();
            // The map is missing here, but the server has it.
            m_play.needsSync |= m_play.map.empty();
        }
        return;
    }
    // Reached when the data can't be unpacked or names no play: the useless record is emptied.
    RecoverModel{RecoverModel::MAP_GAME, "", ""}.save(true);
}

bool BoardRecord::isAtIntruder() {
    const BoardPlay& now = play();
    return now.intruder.at > 0 && now.spot == now.intruder.at;
}

void BoardRecord::save() {
    if (play().map != m_keptMap &&
        writeStore(Store::Alternate, {{kMapKey, m_play.map}}, Write::Later)) {
        // Noted only after a successful write, so that a failed one is tried again at the next
        // save().
        m_keptMap = m_play.map;
    }
    // The map is taken out while the rest is packed and then put back, without copying the large
    // text.
    std::string map = std::exchange(m_play.map, {});
    const std::string rest = pack(m_play);
    m_play.map = std::move(map);
    RecoverModel{RecoverModel::MAP_GAME, rest, KorvelCommon::m_application_version}.save(false);
    holdBack();
}

void BoardRecord::saveUnsure() {
    play().needsSync = true;
    save();
}

void BoardRecord::endBattleEffects() {
    for (BoardEffect* const effect : {&play().effects.buff, &play().effects.debuff}) {
        if (effect->status != BoardEffect::SHIP) {
            *effect = {};
        }
    }
    save();
}

void BoardRecord::leaveBoard() {
    play().isOnBoard = false;
    holdBack();
}

void BoardRecord::end() {
    // An interrupted battle ends with the play only if it belongs to the board.
    keepNote([] {
        if (MstAreaModel::isMapGameQuest(QuestRecoverModel::load().areaId)) {
            QuestRecoverModel().save(true);
        }
    });
    // This refers to m_play itself, so what stays must be copied out before m_play is replaced
    // below.
    const BoardPlay& last = play();
    BoardPlay rest;
    rest.mapGameId = last.mapGameId;
    rest.lapLevel = last.lapLevel;
    rest.lockedBefore = last.lockedBefore;
    rest.bonusCount = last.bonusCount;
    rest.isSuperBonus = last.isSuperBonus;
    m_play = std::move(rest);
    RecoverModel{RecoverModel::MAP_GAME, "", ""}.save(true);
    removeFromStore(Store::Alternate, {kMapKey});
    m_keptMap.clear();
    holdBack();

    UserMapGameModel fighters = UserMapGameModel::getSelf();
    // Who has fought and which bosses are beaten counts for one voyage; the next starts with empty
    // lists.
    fighters.setUsedCharacterIds({});
    fighters.setKnockoutBossIds({});
    fighters.setKnockoutBossOnTheWayIds({});
    keepNote([&fighters] { fighters.update(); });
}

void BoardRecord::holdBack() {
    // The old amounts are let go first, and off the board nothing is held, so the header then
    // shows everything.
    m_heldBack.letGo();
    if (m_play.isOnBoard) {
        m_heldBack.hold(
            {.jewels = countJewels(m_play.spotRewards) + countJewels(m_play.pointRewards),
             .points = m_play.countPoints(),
             .stamina = unseenStamina});
    }
}

void BoardRecord::handOver(const std::vector<BoardReward>& gifts) {
    m_heldBack.letGo({.jewels = countJewels(gifts)});
}
