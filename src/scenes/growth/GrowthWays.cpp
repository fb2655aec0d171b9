/*
 * Decides which screen of growth comes next and which one lies behind, and handles a character
 * whose record is out of date or no longer valid. The Context ties the screens together: create
 * writes the kind and the origin into it, and createOrigin later reads the origin to find the way
 * back. Callers therefore have to pass the same context along.
 */
#include "scenes/growth/GrowthWays.h"

#include <algorithm>

#include "data/character/CharacterDataManager.h"
#include "data/growth/Evolution.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "scenes/growth/EvolutionConfirmScene.h"
#include "scenes/growth/EvolutionSelectScene.h"
#include "scenes/growth/GrowthPickScenes.h"
#include "scenes/growth/LimitBreakScene.h"
#include "scenes/growth/ReinforceBaseSelectScene.h"
#include "scenes/growth/ReinforceConfirmScene.h"
#include "scenes/growth/ReinforceMaterialSelectScene.h"
#include "ui/character/CharacterVisit.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/widgets/RZPopupWindow.h"

namespace GrowthWays {

RZSceneBase* create(GrowthWay way, const Context& context) {
    const auto& base = context->selection.getBaseCharacter();
    // Reads the base without a test, so GrowthWay::Evolution needs a context that has one. A
    // single possible type of evolution is enough.
    const auto evolves = [&base] {
        using Model = MstEvolutionModel;
        for (const int type : {Model::EVOLUTION_TYPE_NOMAL, Model::EVOLUTION_TYPE_SUPER,
                               Model::EVOLUTION_TYPE_DEGENERATION}) {
            if (canEvolution(base->characterId, type)) {
                return true;
            }
        }
        return false;
    };
    static constexpr std::pair<GrowthWay, REINFORCE_KIND> kKinds[] = {
        {GrowthWay::Level, REINFORCE_LEVEL},
        {GrowthWay::TeamSkill, REINFORCE_TEAM_SKILL},
        {GrowthWay::SupportSkill, REINFORCE_SUPPORT_SKILL},
        {GrowthWay::PotentialSkill, REINFORCE_POTENTIAL_SKILL},
        {GrowthWay::Skill, REINFORCE_SKILL},
        {GrowthWay::Status, REINFORCE_STATUS},
        {GrowthWay::ArenaSkill, REINFORCE_ARENA_SKILL},
        {GrowthWay::LevelLimitBreak, REINFORCE_LEVEL_LIMIT_BREAK},
    };
    // A way without a row in the table, such as Evolution, leaves the kind as it was.
    for (const auto& [button, kind] : kKinds) {
        if (button == way) {
            context->kind = kind;
        }
    }
    // The list for one growth is no place to come back to from another.
    const GrowthOrigin list = way == GrowthWay::Evolution    ? GrowthOrigin::EvolutionSelection
                              : way == GrowthWay::LimitBreak ? GrowthOrigin::LimitBreakSelection
                                                             : GrowthOrigin::BaseSelection;
    // Details and the matching list are kept. Somebody picked in the limit break list who is then
    // sent to Level goes back to the base list, while LimitBreak still leads back to its own.
    if (context->origin != GrowthOrigin::Details && context->origin != list) {
        context->origin = GrowthOrigin::BaseSelection;
    }
    // The kind and origin are already written here, so they stay changed even when null is
    // returned.
    switch (way) {
    case GrowthWay::Evolution: return evolves() ? new EvolutionConfirmScene(context) : nullptr;
    case GrowthWay::LimitBreak: return new LimitBreakScene(context);
    // Status skips the choice of materials, which the default leads to.
    case GrowthWay::Status: return new ReinforceConfirmScene(context);
    case GrowthWay::Coop: return nullptr;
    default: return new ReinforceMaterialSelectScene(context);
    }
}

RZSceneBase* createOrigin(const Context& context) {
    if (context->origin == GrowthOrigin::EvolutionSelection) {
        return new EvolutionSelectScene();
    }
    if (context->origin == GrowthOrigin::LimitBreakSelection) {
        return new LimitBreakSelectScene();
    }
    const auto& base = context->selection.getBaseCharacter();
    CharacterVisit visit = CharacterVisit::box();
    // Without a base there are no details to show, and the way back falls through to the base
    // list, which gets the same context.
    if (context->origin == GrowthOrigin::Details && base) {
        visit = visit.of(base->userCharacterId);
        visit.growth = context;
    }
    return visit.character ? ScreenEntries::characterDetail.create(visit)
                           : new ReinforceBaseSelectScene(context);
}

LiteCharacterList listCharacters(std::initializer_list<int> kindsWithPart) {
    LiteCharacterList list = CharacterBox::all();
    // Outside the lessons the kinds are ignored and the list stays whole.
    if (TutorialProgress::isInTutorial()) {
        std::erase_if(list, [&](const auto& character) {
            return std::ranges::count(kindsWithPart, character->characterId) > 0;
        });
    }
    return list;
}

void bringUpToDate(RZNormalScene& screen, uint64_t userCharacterId, std::function<void()> then) {
    if (CharacterBox::isSync(userCharacterId)) {
        // Here the callback runs before this function returns; otherwise it runs when the request
        // is done. Callers can't count on either order.
        then();
        return;
    }
    askServer(
        &screen,
        [userCharacterId](RZHttpAgent& agent, AsyncCallback done) {
            CharacterDataManager::syncUserCharacterDataOne(userCharacterId, agent, std::move(done));
        },
        [then = std::move(then)](ASYNC_RESULT) { then(); });
}

void leaveInvalid(RZNormalScene& screen, const std::function<RZSceneBase*()>& createNext) {
    // createNext is copied, as the popup is answered after this call has returned, but the screen
    // is held by reference and must still exist then. The next scene isn't made until that moment;
    // an empty function means the world map.
    const auto leave = [&screen, createNext] {
        screen.topScene(createNext ? createNext() : ScreenEntries::worldMap.create());
    };
    screen.popups().show(
        UtilityForPopup::createInvalidCharacterDataPopup(leave, ScreenPopups::BUTTON_PRIORITY),
        leave);
}

}  // namespace GrowthWays
