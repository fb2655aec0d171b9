/*
 * Holds the player's state in the festival's gacha and turns it, with the master data, into the
 * offer that other gachas use as well. sync() has to succeed first, as it sets the gacha's id;
 * without one getOffer() gives nothing. After a draw takeDraw() renews the counters from the reply
 * and collects the characters, so the next offer shows the right step. An id, a counter or a rank
 * isn't kept beyond empty().
 */
#include "data/festival/FestivalGacha.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/user/Login.h"
#include "db/master/MstGreatFeastGacha.h"
#include "db/master/MstGreatFeastGachaGroup.h"
#include "db/master/MstRecommendGreatFeastGachaCharacter.h"
#include "db/models/master/event/MstGreatFeastModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using masterdb8::MstGreatFeastGacha;
using masterdb8::MstGreatFeastGachaGroup;
using masterdb8::MstRecommendGreatFeastGachaCharacter;

namespace {

constexpr int kDraws = 10;  // one more comes besides

std::optional<MstGreatFeastGacha> findRow(int64_t id) {
    return findRows<MstGreatFeastGacha>(MstGreatFeastGacha::UniqueId == id).first();
}

// The same values as those of any other gacha.
MstGashaModel asGasha(const MstGreatFeastGacha& row) {
    MstGashaModel gasha(nullptr);
    gasha.uniqueId = row.uniqueId.value();
    gasha.name = row.name.value();
    gasha.description = row.description.value();
    gasha.imageFileName = row.imageFileName.value();
    gasha.bgmFileName = row.bgmFileName.value();
    gasha.requiredPoint = row.requiredPoint.value();
    gasha.continuousTryCount = kDraws;
    gasha.logoType = row.logoType.value();
    gasha.inflameImage = row.inflameImage.value();
    gasha.startAt = row.startAt.value();
    gasha.endAt = row.endAt.value();
    gasha.zandor = true;
    return gasha;
}

std::vector<GashaStep> findSteps(const MstGashaModel& gasha) {
    std::vector<GashaStep> steps;
    for (const auto& row :
         findRows<MstGreatFeastGachaGroup>(MstGreatFeastGachaGroup::ParentGreatFeastGachaId ==
                                           gasha.uniqueId.value())
             .orderBy(MstGreatFeastGachaGroup::Step)
             .all()) {
        // Counts the rows in the order of their step column instead of taking its value, so the
        // numbers run from 1 without gaps.
        GashaStep step{.number = static_cast<int>(steps.size()) + 1};
        // A step whose own gacha isn't in the master data stays in the list with its number alone.
        // Leaving it out would shift the later steps and change the count that getOffer() divides
        // by.
        if (const auto own = findRow(row.greatFeastGachaId)) {
            step.gasha = asGasha(*own);
            step.picture = step.gasha->inflameImage;
            // A price of 0 means that the step has none of its own: with 50 for the whole gacha,
            // such a step costs 50 too.
            if (step.gasha->requiredPoint == 0) {
                step.gasha->requiredPoint = gasha.requiredPoint.value();
            }
        }
        steps.push_back(std::move(step));
    }
    return steps;
}

}  // namespace

FestivalGacha& FestivalGacha::getInstance() {
    static FestivalGacha gacha;
    return gacha;
}

bool FestivalGacha::isOpen() {
    return MstGreatFeastModel::getAvailableModelId(Login::getServerTime()) != 0;
}

void FestivalGacha::empty() {
    m_gachaId = 0;
    m_draws = m_drawsAsContinuous = m_stones = m_stockCount = m_points = 0;
    m_stoneType.clear();
    // 0 could be taken for a rank that the server told; -1 is also what sync() sets when the reply
    // has none.
    m_rank = -1;
}

void FestivalGacha::sync(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this](yajl_val json) {
        const ServerObject reply(json);
        const int64_t id = reply.integer("great_feast_gacha_id");
        // Checked before anything is changed, so a reply with an unknown gacha fails and leaves
        // the former state as it was.
        if (!findRow(id)) {
            return ASYNC_RESULT_FAILURE;
        }
        // Has to come before takeCounters(), which keeps the old value of a counter that the reply
        // lacks. Otherwise numbers of the former gacha could remain.
        empty();
        m_gachaId = id;
        takeCounters(json);
        const ServerObject player = reply.object("user_great_feast_info");
        // Set after takeCounters(), so the count in the player's own object replaces one from the
        // top of the reply.
        m_stockCount = static_cast<int>(player.integer("stock_count"));
        m_points = static_cast<int>(player.integer("ranking_score"));
        m_rank = static_cast<int>(player.integer("current_rank", -1));
        return ASYNC_RESULT_SUCCESS;
    };
    callServer(agent, {.path = "/great_feasts/top"}, ReplyReader(read), std::move(done));
}

void FestivalGacha::takeCounters(yajl_val json) {
    const ServerObject reply(json);
    const auto take = [](int& value, const ServerObject& from, const char* name) {
        // The present value is the default, so a reply may tell just some of the counters.
        // Negative numbers become 0.
        value = std::max(static_cast<int>(from.integer(name, value)), 0);
    };
    take(m_draws, reply, "draw_times");
    take(m_drawsAsContinuous, reply, "draw_times_as_continuous");
    take(m_stockCount, reply, "stock_count");
    const ServerObject stones = reply.object("great_feast_stone_quantity");
    take(m_stones, stones, "quantity");
    m_stoneType = stones.text("type", m_stoneType);
}

std::optional<OfferedGasha> FestivalGacha::getOffer(int64_t now) const {
    const auto row = m_gachaId > 0 ? findRow(m_gachaId) : std::nullopt;
    if (!row) {
        return std::nullopt;
    }
    // The gacha counts as offered only while the feast it belongs to is running at the given time.
    const auto feast = currentSeason<masterdb8::MstGreatFeast>(
        now, [&row](const auto& each) { return each.serverId == row->greatFeastId; });
    if (!feast) {
        return std::nullopt;
    }
    OfferedGasha offered{.type = GashaType::Festival, .gasha = asGasha(*row)};
    // The offer ends with the feast, whatever end the gacha's own row has.
    offered.gasha.endAt = feast->endAt.value();
    offered.steps = findSteps(offered.gasha);
    const auto steps = static_cast<int>(offered.steps.size());
    // The steps start over after the last one: with 5 steps and 12 draws, 12 % 5 + 1 = 3 comes
    // next. Without steps there is nothing to divide by, and 12 draws simply give 13.
    offered.nextStep = (steps > 0 ? m_drawsAsContinuous % steps : m_drawsAsContinuous) + 1;
    offered.drawsDone = m_draws;
    offered.stones = m_stones;
    offered.stoneType = m_stoneType;
    std::vector<RecommendedCharacter> recommended;
    for (const auto& character :
         findRows<MstRecommendGreatFeastGachaCharacter>(
             MstRecommendGreatFeastGachaCharacter::GreatFeastGachaId == m_gachaId)
             .orderByDescending(MstRecommendGreatFeastGachaCharacter::Priority)
             .all()) {
        recommended.push_back({.characterId = character.characterId,
                               .finalCharacterId = character.finalStateCharacterId,
                               .ribbon = character.fileName});
    }
    offered.recommend(std::move(recommended));
    return offered;
}

// Adds to the characters that drawn already holds, so the caller passes an empty one for a fresh
// draw.
bool FestivalGacha::takeDraw(const JsonTree& json, Drawn& drawn) {
    const ServerObject reply(json);
    takeCounters(json);
    drawn.omens = Drawn::readOmens(json);
    drawn.count = kDraws;
    const auto ids = rizud::alt_json::readIds(
        reply.object("user_great_feast_gacha_stock").member("character_ids"));
    const auto appearances = reply.items("appear_effects");
    for (size_t i = 0; i < ids.size(); ++i) {
        // Appearances belong to the ids by their index. If the list is shorter, the remaining
        // characters get a default one.
        Drawn::One one =
            i < appearances.size() ? Drawn::readAppearance(appearances[i]) : Drawn::One();
        one.character =
            CharacterDataFactory::createCharacterDataFromMasterData(static_cast<int>(ids[i]));
        // A character that the master data don't know is left out. The index still moves on, so
        // those after it keep their own appearance.
        if (one.character) {
            drawn.characters.push_back(std::move(one));
        }
    }
    // Goes by the ids in the reply, not by the characters found: with ids that are all unknown it
    // is still true, though no character was added.
    return !ids.empty();
}

const char* FestivalGacha::getStoneIcon(const std::string& stoneType) {
    // Three types have a picture of their own; any other, even an unknown or empty one, gets the
    // first.
    return stoneType == "Item::GreatFeastStone::Summer"   ? "item_icon_ooutage_stone_2.png"
           : stoneType == "Item::GreatFeastStone::Autumn" ? "item_icon_ooutage_stone_3.png"
           : stoneType == "Item::GreatFeastStone::Winter" ? "item_icon_ooutage_stone_4.png"
                                                          : "item_icon_ooutage_stone_1.png";
}
