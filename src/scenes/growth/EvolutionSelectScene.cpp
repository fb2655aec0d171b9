/*
 * Lets the player choose a character to evolve and opens EvolutionConfirmScene with a context made
 * for him. The crews are looked through first; one with a fault brings up a notice that leads to
 * the crew editor, and the character box is then not built. So m_box can stay null, and the
 * handlers for going back test it. look and canEvolveAtAll ask about the same three evolution
 * types, so an icon marked as having no evolution can't be tapped either.
 */
#include "scenes/growth/EvolutionSelectScene.h"

#include "data/character/CharacterDataFactory.h"
#include "data/deck/DeckChecks.h"
#include "data/growth/Evolution.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/growth/EvolutionConfirmScene.h"
#include "scenes/growth/GrowthWays.h"
#include "sound/SoundManager.h"
#include "text/evolution_character_select.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"

using Model = MstEvolutionModel;
namespace text = rzresource::evolution_character_select;

namespace {

// The first way that exists decides, in the order of the table, and later ones are not looked at.
// Lacking materials for a normal evolution blacks the icon out without a mark; for the other two
// the mark stays and the icon is only dimmed. Somebody with an incomplete super evolution and a
// complete degeneration thus gets the super mark, dimmed.
void look(RZCharacterIconSprite& icon) {
    static constexpr struct {
        int type;
        IconMark mark;
    } kWays[] = {{Model::EVOLUTION_TYPE_NOMAL, IconMark::Evolution},
                 {Model::EVOLUTION_TYPE_SUPER, IconMark::SuperEvolution},
                 {Model::EVOLUTION_TYPE_DEGENERATION, IconMark::Degeneration}};
    const int id = icon.getCharacter()->characterId;
    for (const auto& [type, mark] : kWays) {
        if (!canEvolution(id, type)) {
            continue;
        }
        const bool isComplete = isCompleteEvolutionMaterial(id, type);
        if (!isComplete && type == Model::EVOLUTION_TYPE_NOMAL) {
            icon.blackOutCantEvolution();
            return;
        }
        icon.setMark(mark);
        if (!isComplete) {
            icon.blackOutSlightly();
        }
        return;
    }
    icon.blackOutNoEvolution();
}

// Asks whether a way exists, not whether its materials are there, so a character darkened for want
// of materials can still be opened to see what he needs.
bool canEvolveAtAll(const CharacterDataLite& character) {
    const int id = character.characterId;
    return canEvolution(id, Model::EVOLUTION_TYPE_NOMAL) ||
           canEvolution(id, Model::EVOLUTION_TYPE_SUPER) ||
           canEvolution(id, Model::EVOLUTION_TYPE_DEGENERATION);
}

}  // namespace

void EvolutionSelectScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setSceneTitleWithBackButton(text::EVOLUTION_CHARACTER, true);
    setInformationBarText(text::EVOLUTION_CHARACTER_SELECT);
    startFade();
    m_isBackKeyEnabled = true;
    if (showFaultyCrew()) {
        return;
    }
    m_box = CharacterBoxLayer::addTo(
        *this, {.characters = [] { return GrowthWays::listCharacters({GrowthWays::LESSON_SHELL}); },
                .look = look,
                .tap =
                    [this](const CharacterListing::Record& character) {
                        // While the scene is busy the record is not even built, which keeps a
                        // second tap from starting another change of scene. A record that can't be
                        // built makes the tap do nothing.
                        std::shared_ptr<const CharacterDataDetail> whole =
                            isBusy() ? nullptr : character->createFullCharacterData();
                        if (whole) {
                            // New for each tap, so that nothing of an earlier choice is carried
                            // over.
                            const auto context = std::make_shared<ReinforceContext>();
                            context->origin = GrowthOrigin::EvolutionSelection;
                            context->selection.addBaseCharacter(std::move(whole));
                            replaceScene(new EvolutionConfirmScene(context));
                        }
                    },
                .canTap = canEvolveAtAll,
                .visit = CharacterVisit::box()});
}

bool EvolutionSelectScene::showFaultyCrew() {
    const std::pair<DeckFault, std::string> faults[] = {
        {DeckFault::CostOver, text::COST_OVER_3.get() + std::string("\n") +
                                  text::COST_OVER_2.get() + "\n" + text::COST_OVER_1.get()},
        {DeckFault::SupportTarget, text::SUPPORT_TARGET_ERROR},
        {DeckFault::SameCharacter, text::SAME_CHARACTER_3.get() + std::string("\n") +
                                       text::SAME_CHARACTER_2.get() + "\n" +
                                       text::SAME_CHARACTER_1.get()},
    };
    // The fault is the outer loop, so the kind of fault counts before the place of the crew: a
    // crew over its cost in the last manager is reported before one with the same character twice
    // in the first. Only one crew is reported at a time.
    for (const auto& [fault, words] : faults) {
        for (const DeckManager* const decks : DeckManager::all()) {
            if (const auto crew = findDeckWithFault(*decks, fault)) {
                // The type and the crew are copied into the handler, as it runs after these loops
                // have ended.
                popups().showNotice(words, [this, type = decks->getType(), crew] {
                    replaceScene(new CrewEditor(QuestCrews::visitToMend(type, *crew)));
                });
                return true;
            }
        }
    }
    return false;
}

void EvolutionSelectScene::callbackFromPopScene() {
    // The box was never built if a faulty crew was found.
    if (m_box) {
        m_box->refresh();
    }
}

void EvolutionSelectScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The box gets the first chance to take a step back. Only if it has none, or there is no box,
    // does the footer's character menu open.
    if (!m_box || !m_box->goBack()) {
        getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_CHARACTER);
    }
}
