/*
 * Lets the player pick the characters to be spent on a power-up and shows what the choice costs
 * and yields. The selection lives in the shared context, and the list, the icons and the sums are
 * all derived from it. A tap goes through choose, which alters the selection or opens a stack;
 * after an alteration, changed redraws icons and sums. Opened stacks are remembered by id, because
 * createList starts from a plain list and lays them out anew. Leaving the scene hands the same
 * context on, so the selection goes with it.
 */
#include "scenes/growth/ReinforceMaterialSelectScene.h"

#include "data/character/CharacterSale.h"
#include "data/character/CharacterStacks.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "scenes/growth/GrowthWays.h"
#include "scenes/growth/MaterialGuidePopup.h"
#include "scenes/growth/ReinforceConfirmScene.h"
#include "sound/SoundManager.h"
#include "text/reinforce_material_select.h"
#include "ui/character/CharacterQuantityPopup.h"
#include "ui/character/GainRow.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/character/StackTip.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/common.h"
#include "ui/layout/reinforce_material_select.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using Selection = ReinforceSelectedCharacterData;
namespace text = rzresource::reinforce_material_select;
namespace layout = rzlayout::reinforce_material_select;

namespace {

// How many copies of a stack are laid out one by one. A larger stack also gets an entry that asks
// for a quantity.
constexpr int kMostSingles = 10;

const rzresource::StringResource& titleOf(REINFORCE_KIND kind) {
    switch (kind) {
    case REINFORCE_LEVEL: return text::SCENE_TITLE_LEVEL;
    case REINFORCE_TEAM_SKILL: return text::SCENE_TITLE_OPTION_SKILL;
    case REINFORCE_SUPPORT_SKILL: return text::SCENE_TITLE_SUPPORT_SKILL;
    case REINFORCE_POTENTIAL_SKILL: return text::SCENE_TITLE_POTENTIAL_SKILL;
    case REINFORCE_SKILL: return text::SCENE_TITLE_SKILL;
    case REINFORCE_STATUS: return text::SCENE_TITLE_STATUS;
    case REINFORCE_LEVEL_LIMIT_BREAK: return text::SCENE_TITLE_LEVEL_LIMIT_BREAK;
    default: return text::SCENE_TITLE;
    }
}

// The most units one quantity question may offer, by character data type. Both ends of a range
// count, and a type outside the ranges gets the usual 50: type 18 gives 10, type 22 gives 999,
// type 15 falls in a gap and gives 50. The ranges don't overlap, so their order doesn't matter.
int mostUnitsOf(const CharacterDataLite& material) {
    static constexpr struct {
        int first;
        int last;
        int most;
    } kKinds[] = {{1, 13, 30},   {18, 18, 10}, {19, 20, 30}, {21, 21, 5},
                  {22, 23, 999}, {24, 56, 30}, {57, 68, 10}, {69, 69, 30}};
    constexpr int kUsual = 50;
    const int kind = material.getCharacterDataType();
    for (const auto& [first, last, most] : kKinds) {
        if (kind >= first && kind <= last) {
            return most;
        }
    }
    return kUsual;
}

// An opened stack's head stops being selectable once its deployed count reaches ten; with nine it
// can still be chosen.
bool isSpentHead(const CharacterDataLite& character) {
    return character.isDeployed() && character.deployedCount >= kMostSingles;
}

// Copies laid out singly carry an index from 1 upwards; 0 marks an entry that isn't one of them.
bool isSingle(const CharacterDataLite& character) {
    return character.deployIndex > 0;
}

// The whole record of a character in the list, as a power-up takes it.
Selection::Character createMaterial(const CharacterDataLite& entry) {
    // Can come back null, and that null is handed on to the caller.
    std::shared_ptr<CharacterDataDetail> material = entry.createFullCharacterData();
    if (material) {
        // The list's own state is carried over by hand. initAppearance later reads these fields
        // from the selected materials to tell which stacks have to be open.
        material->quantity = entry.quantity;
        material->deployIndex = entry.deployIndex;
        material->deployedCount = entry.deployedCount;
        material->isFirstDeployedCopy = entry.isFirstDeployedCopy;
        material->isQuantitySelectCopy = entry.isQuantitySelectCopy;
    }
    return material;
}

}  // namespace

void ReinforceMaterialSelectScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setSceneTitleWithBackButton(titleOf(m_context->kind), true);
    m_coins = UserDataManager::getInstance().createUserData().getCoin();
    // Comes before the loop, so that entries dropped here don't open a stack.
    m_context->selection.dropUnavailable();
    for (const Entry& entry : m_context->selection.getEntries()) {
        if (isSingle(*entry.material) || entry.material->isQuantitySelectCopy ||
            entry.material->isDeployed()) {
            // The selected entry came out of an opened stack, so that stack is opened again;
            // otherwise the list would show it closed and the selected copy would have no icon of
            // its own.
            m_openStacks.insert(entry.material->userCharacterId);
        }
    }
    // The box calls back into this scene for its list, its icons and its taps, so the callbacks
    // hold this scene's pointer. m_openStacks is filled beforehand because createList reads it.
    m_box = CharacterBoxLayer::addTo(*this,
                                     {.list = ListConditionModel::CHARACTER_SELL,
                                      .isTall = false,
                                      .characters = [this] { return createList(); },
                                      .growth = m_context,
                                      .guide = [this] { showGuide(); },
                                      .look = [this](RZCharacterIconSprite& icon) { look(icon); },
                                      .tap = [this](const Record& character) { choose(character); },
                                      .visit = CharacterVisit::toBeSpent(),
                                      .menu = slidingAway(m_frame)});
    addFrame();
    // Needs the rows that addFrame has just created.
    showSums();
    startFade();
    m_isBackKeyEnabled = true;
    if (!TutorialProgress::isInTutorial()) {
        // Waits for the character box to be loaded, and is left out altogether during the
        // tutorial.
        CharacterBox::waitUntilLoaded({this, &ReinforceMaterialSelectScene::explainStacks});
    }
}

// The selection may have changed while another scene was on top. It is tidied first, since both
// the list and the sums are drawn from it.
void ReinforceMaterialSelectScene::callbackFromPopScene() {
    m_context->selection.dropUnavailable();
    m_box->refresh();
    showSums();
}

void ReinforceMaterialSelectScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The box gets the first chance to handle the back button; the scene is left only when the box
    // reports that it had nothing to go back from.
    if (!m_box->goBack()) {
        replaceScene(m_isFromConfirmation ? new ReinforceConfirmScene(m_context)
                                          : GrowthWays::createOrigin(m_context));
    }
}

// ---- the list -----------------------------------------------------------------------------------

LiteCharacterList ReinforceMaterialSelectScene::createList() const {
    LiteCharacterList list = GrowthWays::listCharacters({GrowthWays::LESSON_SHELL});
    for (const uint64_t id : m_openStacks) {
        const auto stack = CharacterBox::find(id);
        // A remembered id may no longer be found, or may be down to one unit; then there is
        // nothing to lay out. A stack of 10 gets single copies only, one of 11 also gets the
        // quantity entry.
        if (stack && stack->quantity > 1) {
            CharacterStacks::deployOverlapCharacterData(list, *stack, kMostSingles);
            if (stack->quantity > kMostSingles) {
                CharacterStacks::deployQuantitySelectCharacterData(list, *stack, kMostSingles);
            }
        }
    }
    return list;
}

// The place of a character in the selection, counted from 1, so that 0 can mean "not selected" and
// the result works as a condition. The first entry has offset 0 and yields 1; whoever indexes the
// entries with it must subtract 1 again.
size_t ReinforceMaterialSelectScene::getNumber(const CharacterDataLite& character) const {
    const auto& entries = m_context->selection.getEntries();
    const auto found = std::ranges::find_if(entries, [&character](const Entry& entry) {
        return isSameEntry(*entry.material, character);
    });
    return found == entries.end() ? 0 : found - entries.begin() + 1;
}

// Governs both the look of an icon and what a tap may add, so the two agree.
bool ReinforceMaterialSelectScene::canChoose(const CharacterDataLite& character) const {
    return !m_context->selection.isBaseCharacter(character) && isExpendable(character) &&
           !isSpentHead(character);
}

void ReinforceMaterialSelectScene::look(RZCharacterIconSprite& icon) {
    const CharacterDataLite& character = *icon.getCharacter();
    const bool isHead = character.isDeployed();
    if (isHead || character.isFirstDeployedCopy) {
        icon.addOverlapArrow(isHead);
    }
    if (isHead || isSingle(character)) {
        icon.addOverlapLine();
    }
    if (character.isQuantitySelectCopy) {
        icon.addMultiSelectIcon();
    }
    // The first state that fits wins: selected, then base, then in use, then merely not
    // selectable. A selected icon shows its number and units even if a later case would fit too.
    if (const size_t number = getNumber(character)) {
        icon.selected(static_cast<int>(number),
                      m_context->selection.getEntries()[number - 1].units);
    } else if (m_context->selection.isBaseCharacter(character)) {
        icon.baseSelected();
    } else if (isInUse(character)) {
        icon.used();
    } else if (!canChoose(character)) {
        icon.blackOutCantEvolution();
    }
    // Stands apart from the chain above, so a selected icon keeps its marks as long as it could be
    // chosen.
    if (canChoose(character)) {
        m_marks.addTo(icon, character);
    }
}

void ReinforceMaterialSelectScene::choose(const Record& character) {
    if (isBusy()) {
        return;
    }
    // Tested before canChoose, so that a selected entry can be tapped off even if it could no
    // longer be added.
    if (getNumber(*character) > 0) {
        m_context->selection.unSelectCharacter(*character);
        changed();
    } else if (!canChoose(*character)) {
        return;
    } else if (character->isQuantitySelectCopy) {
        // With the selection full, the tap does nothing rather than ask for a quantity that could
        // not be added.
        if (m_context->selection.getEntries().size() < m_context->selection.materialLimit) {
            askQuantity(character);
        }
    } else if (character->quantity > 1 && !character->isDeployed()) {
        // A closed stack of several units isn't selected by the tap but opened. The id has to be
        // stored before the refresh, because createList lays out the stacks found there.
        m_openStacks.insert(character->userCharacterId);
        m_box->refreshBelow();
    } else {
        // What remains is a character of one unit, a single copy, or an opened head that isn't
        // spent yet.
        add(character, 1);
    }
}

void ReinforceMaterialSelectScene::add(const Record& character, int units) {
    // Icons and sums are redrawn only if the selection accepted the material.
    if (m_context->selection.addCharacter(createMaterial(*character), units)) {
        changed();
    }
}

void ReinforceMaterialSelectScene::askQuantity(const Record& rest) {
    // Built once and shared by the figures below, which are worked out anew for each quantity.
    const Selection::Character material = createMaterial(*rest);
    if (!material) {
        return;
    }
    // Each figure is that of the selection as it would be with that quantity.
    const auto with = [this, material](auto ask) {
        // Works on a copy of the selection, so trying out quantities leaves the real one alone.
        // Everything but the scene is captured by value, because the popup can call this after
        // askQuantity has returned.
        return [this, material, ask](int quantity) {
            Selection selection = m_context->selection;
            selection.addCharacter(material, quantity);
            return static_cast<int64_t>(ask(selection));
        };
    };
    const auto own = [this](auto ask) { return static_cast<int64_t>(ask(m_context->selection)); };
    // The gain over the present selection, whose figure is taken once, now. If the selection costs
    // 500 and would cost 800 with three more units, the popup shows 300 for a quantity of 3.
    const auto more = [with, own](auto ask) {
        return
            [all = with(ask), before = own(ask)](int quantity) { return all(quantity) - before; };
    };
    // Costs and gains are shown as differences, but the surplus figures are totals for the whole
    // selection. The maximum is the smaller of stock and type limit: 40 units of type 5 allow 30,
    // 12 units allow 12.
    const CharacterQuantityPopup question{
        .title = text::MULT_SELECT_TITLE,
        .values = {{text::MULT_CRELL_VALUE, more([](auto& s) { return s.getNeedCrellin(); })},
                   {text::OBTAIN_EXP, more([](auto& s) { return s.getAllMaterialsExp(); }),
                    text::OBTAIN_OVER_EXP, with([](auto& s) { return s.getOverExp(); })},
                   {text::OBTAIN_PIRATES_POINT,
                    more([](auto& s) { return s.getAllMaterialsZurovezEraroPoint(); }),
                    text::OBTAIN_OVER_PIRATES_POINT,
                    with([](auto& s) { return s.getOverZurovezEraroPoint(); })}},
        .yes = text::MULT_POPUP_YES_BTN,
        .no = text::MULT_POPUP_NO_BTN,
        .maximum = std::min(rest->quantity, mostUnitsOf(*rest)),
        .chosen = [this, rest](int quantity) { add(rest, quantity); }};
    popups().show(question.create(*rest));
}

// ---- the frame below the list -------------------------------------------------------------------

void ReinforceMaterialSelectScene::addFrame() {
    // Dereferenced unchecked, so a base must be selected before the frame is built.
    const CharacterDataLite& base = *m_context->selection.getBaseCharacter();
    // One of the three ids above zero is enough to earn the arena point row. Without it
    // m_arenaPoints isn't set, and showSums skips that row.
    const bool fights = base.piratesActiveSkillId > 0 || base.piratesPassiveSkillId > 0 ||
                        base.piratesGpAbilityId > 0;
    // Two rows stand a little lower than three.
    const engine::Point shift{0, fights ? 0.0f : -7.0f};
    m_frame = engine::Node::create();
    m_frame->addChild(UtilityForLayout::createSpriteFromRZLayout(layout::SELECT_LINE));
    // Each row takes its size and font from the layout and is centred on the layout's box, moved
    // by the shift.
    const auto addRow = [&](const rzlayout::Layout& place, const std::string& name,
                            const std::string& lossName) {
        const engine::Rect box = place.getRect();
        GainRow* row =
            GainRow::create({box.width, box.height}, {name, lossName, place.getFontPattern()});
        UtilityForKorvel::addChildAt(m_frame, row, box.center() + shift);
        return row;
    };
    m_cost = addRow(layout::NEED_CRELL, text::NEEDED_MONY, "");
    m_experience = addRow(layout::GET_EXP, text::OBTAIN_EXP, text::OBTAIN_OVER_EXP);
    if (fights) {
        m_arenaPoints = addRow(layout::GET_PIRATES_POINT, text::OBTAIN_PIRATES_POINT,
                               text::OBTAIN_OVER_PIRATES_POINT);
    }
    const auto addButton = [this](const std::string& words, const rzlayout::Layout& place,
                                  const std::function<void()>& action) {
        RZCommonButton* button = RZCommonButton::createMediumButton(
            words, RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL, &place);
        // The action is copied into the callback, as it outlives this call. While the scene is
        // busy a tap neither sounds nor acts.
        button->setCallback([this, action] {
            if (!isBusy()) {
                SoundManager::playTapSE();
                action();
            }
        });
        button->setTapGuardEnabled(false);
        m_frame->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
    };
    addButton(text::CLEAR, layout::CLEAR_BUTTON, [this] {
        m_context->selection.deleteAllMaterials();
        changed();
    });
    // Passes on the same context, so the confirmation starts from the selection as it stands.
    addButton(text::OK, layout::OK_BUTTON,
              [this] { replaceScene(new ReinforceConfirmScene(m_context)); });
    getBaseLayer()->addChild(m_frame);
}

// Refreshes all icons, not just the tapped one: taking out the first of three entries turns
// numbers 2 and 3 into 1 and 2. The list itself stays as it is.
void ReinforceMaterialSelectScene::changed() {
    m_box->refreshIcons();
    showSums();
}

void ReinforceMaterialSelectScene::showSums() {
    const Selection& selection = m_context->selection;
    const int64_t cost = selection.getNeedCrellin();
    // The flag is raised only when the cost exceeds the coins read on entry; a cost of exactly
    // that amount doesn't raise it.
    m_cost->showShort(cost, cost > m_coins);
    m_experience->show(selection.getAllMaterialsExp(), selection.getOverExp());
    if (m_arenaPoints) {
        m_arenaPoints->show(selection.getAllMaterialsZurovezEraroPoint(),
                            selection.getOverZurovezEraroPoint());
    }
}

// ---- help ---------------------------------------------------------------------------------------

void ReinforceMaterialSelectScene::showGuide() {
    if (!isBusy()) {
        MaterialGuidePopup::show(*this, MaterialGuidePopup::getTopic(m_context->kind));
    }
}

// The leading colons pick the free function; without them the name would resolve to this very
// method, which takes no argument.
void ReinforceMaterialSelectScene::explainStacks() {
    ::explainStacks(*this);
}
