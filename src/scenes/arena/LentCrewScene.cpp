/*
 * Sets up a confirmation screen for a fight that must be fought with a fixed crew. The constructor
 * turns the constants into members and fills the one crew that every page returns. When the screen
 * is shown, a lesson points at the fight button and then starts the fight.
 */
#include "scenes/arena/LentCrewScene.h"

#include <utility>

#include "data/character/CharacterDataDetail.h"
#include "text/zurovez_eraro_tutorial_1.h"
#include "ui/layout/zurovez_eraro_rival_confirm_scene.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"

namespace layout = rzlayout::zurovez_eraro_rival_confirm_scene;

namespace {

// The server has the same crew.
constexpr int kMembers[]{1011339, 1011340, 1011341, 1011342, 1011344, 1011345, 1011346, 1011347};
constexpr int kLevel = 50;
constexpr int kPower = 17751;

}  // namespace

LentCrewScene::LentCrewScene(Opponent opponent)
    : ArenaConfirmScene(std::move(opponent), Visit::MustFight) {
    std::vector<ArenaRivalMember> members;
    for (const int characterId : kMembers) {
        // The position counts from 1 and comes from the members already added. Those up to
        // MAIN_PLACES are main members, the later ones reserves.
        const int position = static_cast<int>(members.size()) + 1;
        members.push_back({.type = position > ArenaDeck::MAIN_PLACES ? ArenaRivalMember::RESERVE
                                                                     : ArenaRivalMember::MAIN,
                           .position = position,
                           .characterId = characterId,
                           .level = kLevel});
    }
    const auto placed = createMembers(members);
    for (int place = 0; place < ArenaDeck::PLACES; ++place) {
        // Places count from 0, unlike the positions above, so createMembers() has to return at
        // least PLACES entries.
        m_crew.put(place, placed[static_cast<size_t>(place)]);
    }
}

int LentCrewScene::getOwnPower(size_t) const {
    // Fixed, not worked out from the members, so a change to the crew or its level does not reach
    // it.
    return kPower;
}

FightUnderWay LentCrewScene::begin(size_t page) const {
    FightUnderWay underWay = ArenaConfirmScene::begin(page);
    // The base class fills in the fight; only the deck is replaced, as this crew is none of the
    // player's own.
    underWay.fight.deck = -1;
    return underWay;
}

void LentCrewScene::addButtons() {
    addFightButton(layout::P_CPU_BTL_BTN, layout::P_RIVAL_BTL_BTN_CNT_ICON, 0);
}

void LentCrewScene::shown() {
    using namespace rzresource::zurovez_eraro_tutorial_1;
    Lesson::show(*this,
                 {{.words = {CPU_CONFIRM_1},
                   .arrow = CPU_CONFIRM_1_ARROW,
                   .button = LessonTargets::buttonAt(*this, layout::P_CPU_BTL_BTN),
                   .act = LessonStep::goOn}},
                 [this] { fight(); });
}
