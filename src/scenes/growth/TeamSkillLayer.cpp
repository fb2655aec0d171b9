/*
 * Leads the player through a power-up's team skills in three stages. First the offered skills
 * appear one by one, each film's mark starting the next; then the board is replaced by the list of
 * ten plates and the slots, still with the old levels, and the risen skills light up; only then do
 * taps change the choice. TeamSkillChoice holds the rules of choosing, while the layer redraws the
 * slots from it after each change. The stage decides what a tap or the back key may do. Confirming
 * removes the layer and hands the chosen skills to the callback.
 */
#include "scenes/growth/TeamSkillLayer.h"

#include <array>

#include "engine/Actions.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/reinforce_result.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/reinforce_result.h"
#include "ui/popup/Popup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/skill/SkillPopups.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using namespace rzlayout::reinforce_result;
using engine::Node;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::reinforce_result;

namespace {

constexpr engine::Color3 kLocked{128, 128, 128};
constexpr engine::Color3 kHighest{255, 221, 77};
constexpr engine::Color3 kWhite{255, 255, 255};
constexpr int kLevelFont = RZLabelAtlas::FONT_TYPE_NUMBER_20;

// The same picture serves two ends: at opacity 191 it darkens a plate without a level, at 102 it
// marks a plate as chosen.
Sprite* addShade(Node* parent, const Point& place, uint8_t opacity) {
    Sprite* shade = safeCreateForCCSprite(TEAMSKILL_SELECT_SKILL.getFilename());
    shade->setOpacity(opacity);
    addChildAt(parent, shade, place);
    return shade;
}

// The index is the slot, counted from 0. The length of this list also limits how many slots are
// drawn and lit.
constexpr std::array kFrames = {&TEAMSKILL_ICON_FRAME_1, &TEAMSKILL_ICON_FRAME_2,
                                &TEAMSKILL_ICON_FRAME_3, &TEAMSKILL_ICON_FRAME_4,
                                &TEAMSKILL_ICON_FRAME_5};

// The plate of a skill; dark without a level.
Sprite* createPlate(const TeamSkill& skill) {
    Sprite* plate = safeCreateForCCSprite(formatText("teamskill_name_%03d.png", skill.id));
    const engine::Size size = plate->getContentSize();
    if (skill.plus < 1) {
        addShade(plate, {size.width / 2, size.height / 2}, 191);
    } else if (RZLabelAtlas* level =
                   RZLabelAtlas::create("+" + std::to_string(skill.plus), kLevelFont)) {
        // Anchored at its right edge, 8 short of the plate's end, so a longer number grows to the
        // left.
        addChildAt(plate, level, {size.width - 8, size.height / 2}, {1, 0.5f});
    }
    return plate;
}

RZMenu* createButton(const std::string& words, const Point& place, const TapAction& action) {
    RZCommonButton* button = RZCommonButton::createMediumButton(words);
    button->setPosition(place);
    button->setCallback(action);
    return UtilityForLayout::packageCommonButton(button, TouchPriority::LIST - 2);
}

// A slot with what it holds; empty without a skill. One that has just come stands out.
void addSlot(Node& parent, const Layout& frame, const TeamSkill* skill, bool isReleased,
             bool isNew) {
    const Point middle = frame.getCenterPoint();
    addChildAt(&parent, safeCreateForCCSprite(frame.getFilename()), middle);
    if (skill) {
        Sprite* icon = safeCreateForCCSprite(formatText("teamskill_icon_%03d.png", skill->id));
        // A slot that isn't released still shows its skill, but greyed, and gets the lock below.
        icon->setColor(isReleased ? kWhite : kLocked);
        addChildAt(&parent, icon, middle);
        const bool isHighest = skill->plus >= TeamSkillChoice::HIGHEST;
        // The level is golden at its highest or when the skill is new; the highest level written
        // beside it turns golden only when it is reached.
        RZLabelAtlas* level = RZLabelAtlas::create(std::to_string(skill->plus), kLevelFont,
                                                   isHighest || isNew ? kHighest : kWhite);
        addChildAt(&parent, level, middle + Point{-6, -26});
        RZLabelTTF* most = RZLabelTTF::createNormalFont(
            formatText(text::TEAMSKILL_PLUS_BASE_FORMAT.get(), TeamSkillChoice::HIGHEST),
            FontCodes::FONT_PATTERN_12);
        if (isHighest) {
            most->setColor(kHighest);
        }
        addChildAt(&parent, most, middle + Point{9, -27});
    }
    // The lock is added last so that it lies over the icon and the numbers.
    if (!isReleased) {
        addChildAt(&parent, safeCreateForCCSprite("character_detail_icon_lock_ability2.png"),
                   middle - Point{0, 13});
    }
}

// Which skills will be gone, in a box of its own.
Node* createAlert(const std::vector<int>& lostSkills) {
    constexpr engine::Size kBox{275, 65};
    constexpr float kApart = 27;
    Node* alert = Node::create();
    alert->setContentSize(kBox);
    const Point middle = UtilityForKorvel::getNodeCenter(kBox);
    // The picture is 23 wide and high. Only its middle pixel stretches, so the corners of 11 keep
    // their shape in the larger box.
    auto* ground =
        engine::NineSlice::create("common_popup_bg_alert.png", {0, 0, 23, 23}, {11, 11, 1, 1});
    ground->setContentSize(kBox);
    addChildAt(alert, ground, middle);
    const auto addLine = [&](const std::string& words, FontCodes::FONT_PATTERN pattern, float y) {
        addChildAt(alert, RZLabelTTF::createWithColor(words, pattern, FontCodes::FONT_COLOR_RED),
                   {middle.x, y});
    };
    addLine(text::CONFIRM_SELECT_TEAMSKILL_ALERT_1, FontCodes::FONT_PATTERN_13, 53);
    addLine(text::CONFIRM_SELECT_TEAMSKILL_ALERT_2, FontCodes::FONT_PATTERN_10, 39);
    // Centres the row: the first icon stands half the row's length left of the middle. Three icons
    // are shifted by 27 * 2 / 2 = 27 and so stand at -27, 0 and +27 from the middle; a single one
    // isn't shifted.
    Point place{middle.x - kApart * static_cast<float>(std::ssize(lostSkills) - 1) / 2, 18};
    for (const int id : lostSkills) {
        constexpr float kHeight = 25;
        Sprite* icon = safeCreateForCCSprite(formatText("teamskill_icon_%03d.png", id));
        // Brings each icon to a height of 25, whatever its file's size. The lower bound of 1 keeps
        // a picture without height from dividing by zero.
        icon->setScale(kHeight / std::max(icon->getContentSize().height, 1.0f));
        addChildAt(alert, icon, place);
        place.x += kApart;
    }
    return alert;
}

// Decides between the two arrangements: up to five skills get large boards, more get small ones at
// places of their own. Films, places, scales and the OK button must all follow this one answer.
bool areFew(const std::vector<TeamSkill>& skills) {
    return skills.size() <= 5;
}

// Skills beyond the tenth have no place among the news and aren't shown there. They stay in
// m_offered and in the choice.
constexpr size_t kMostSkills = 10;

// The index must be below both the number of skills and kMostSkills, as nothing is checked here.
// Callers limit their loops to the smaller of the two.
Point placeOfNew(const std::vector<TeamSkill>& skills, size_t index) {
    const Layout* const few[] = {&TEAMSKILL_NEW_SKILL_1, &TEAMSKILL_NEW_SKILL_2,
                                 &TEAMSKILL_NEW_SKILL_3, &TEAMSKILL_NEW_SKILL_4,
                                 &TEAMSKILL_NEW_SKILL_5};
    const Layout* const many[] = {
        &TEAMSKILL_NEW_SKILL_10PIECES_1, &TEAMSKILL_NEW_SKILL_10PIECES_2,
        &TEAMSKILL_NEW_SKILL_10PIECES_3, &TEAMSKILL_NEW_SKILL_10PIECES_4,
        &TEAMSKILL_NEW_SKILL_10PIECES_5, &TEAMSKILL_NEW_SKILL_10PIECES_6,
        &TEAMSKILL_NEW_SKILL_10PIECES_7, &TEAMSKILL_NEW_SKILL_10PIECES_8,
        &TEAMSKILL_NEW_SKILL_10PIECES_9, &TEAMSKILL_NEW_SKILL_10PIECES_10};
    static_assert(std::size(many) == kMostSkills);
    return (areFew(skills) ? few[index] : many[index])->getCenterPoint();
}

}  // namespace

// The arguments go on to init, which does the real setup.
TeamSkillLayer* TeamSkillLayer::create(RZNormalScene& screen, const ReinforceContext& context,
                                       Chosen chosen) {
    return engine::make<TeamSkillLayer>(screen, context, std::move(chosen));
}

// The base character must be there, as it is dereferenced for the choice. The screen is kept as a
// plain pointer and has to outlive the layer.
bool TeamSkillLayer::init(RZNormalScene& screen, const ReinforceContext& context, Chosen chosen) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_chosen = std::move(chosen);
    m_base = context.selection.getBaseCharacter();
    m_choice.emplace(*m_base, context.selection.getFinalForm().get(), context.result.teamSkills);
    // A copy, because the films' and buttons' callbacks read it long after init, when the context
    // may be gone.
    m_offered = context.result.teamSkills;
    setTouchPriority(TouchPriority::LIST);
    addBlackLayer();
    showNew();
    return true;
}

// ---- what is new --------------------------------------------------------------------------------

void TeamSkillLayer::showNew() {
    const std::vector<TeamSkill>& skills = m_offered;
    m_board = Node::create();
    addChild(m_board, 1);
    const Layout& ground = areFew(skills) ? TEAMSKILL_ABILITY_LIBERATION_BOARD_L
                                          : TEAMSKILL_10PIECES_ABILITY_LIBERATION_BOARD_L;
    RZSSPlayer* const board = RZSSPlayer::create(ground.getFilename(), 1);
    if (board) {
        addChildAt(m_board, board, UtilityForKorvel::getGameWindowCenter());
    }
    // The board may be null here and is passed on all the same, since the skills are added only
    // from this callback.
    playToEnd(board, [this](Node*) { addNew(0); });
}

// One after the other, each on a small board of its own, which stays.
void TeamSkillLayer::addNew(size_t index) {
    // Ends the chain that addNew forms by calling itself with the next index. With nothing offered
    // it ends at once, and only the OK button follows.
    if (index >= std::min(m_offered.size(), kMostSkills)) {
        allAdded();
        return;
    }
    const bool isSmall = !areFew(m_offered);
    const TeamSkill& skill = m_offered[index];
    const Point place = placeOfNew(m_offered, index);
    const Layout& file = isSmall ? TEAMSKILL_10PIECES_ABILITY_LIBERATION_BOARD_S
                                 : TEAMSKILL_ABILITY_LIBERATION_BOARD_S;
    // The film carries a dummy plate, whose texture is swapped for the name of this skill.
    RZSSPlayer* const film = RZSSPlayer::create(
        file.getFilename(), 1,
        {{"reinforce_board_s_dummy_01.png", formatText("teamskill_name_%03d.png", skill.id)}});
    // Without its film a skill gets a still plate, which already carries its level, and the next
    // one follows without a wait.
    if (!film) {
        Sprite* const plate = createPlate(skill);
        plate->setScale(isSmall ? 0.5f : 1);
        addChildAt(m_board, plate, place);
        addNew(index + 1);
        return;
    }
    addChildAt(m_board, film, place);
    // Runs when the film reaches its mark, after this call has returned, so it holds copies of the
    // skill and the place.
    const auto addLevel = [this, skill, place, isSmall](Node*) {
        RZLabelAtlas* const level =
            RZLabelAtlas::create("+" + std::to_string(skill.plus), kLevelFont);
        if (level) {
            level->setScale(isSmall ? 0.8f : 1);
            addChildAt(m_board, level, place + Point{isSmall ? 32.0f : 67.0f, 0});
            // Lifts the level above the film, and above the tap areas that allAdded puts at 1.
            level->setZOrder(2);
        }
    };
    constexpr const char* kLevelMark = "plus";
    // A negative frame number means that the film lacks the mark. The level is then added at once;
    // the node passed isn't used, so null will do.
    film->getFrameNoOfTag(kLevelMark) < 0 ? addLevel(nullptr)
                                          : film->setCallbackWithTag(kLevelMark, addLevel);
    // The next skill waits for this film's mark, which ties the pace of the whole row to the
    // films.
    playToMark(film, "next", [this, index](Node*) { addNew(index + 1); });
}

// Makes the news tappable only once the last skill has been added. The films themselves take no
// taps, so blank items of a plate's size are laid over them.
void TeamSkillLayer::allAdded() {
    const bool isSmall = !areFew(m_offered);
    // One plate's size stands for those of all skills.
    const engine::Size size = safeCreateForCCSprite("teamskill_name_001.png")->getContentSize();
    for (size_t i = 0; i < std::min(m_offered.size(), kMostSkills); ++i) {
        Node* const blank = Node::create();
        blank->setContentSize(size);
        RZMenuItemSprite* const item = RZMenuItemSprite::create(blank);
        item->setPosition(placeOfNew(m_offered, i));
        // The same scale as the small plates, so that the areas don't overlap their neighbours.
        item->setScale(isSmall ? 0.5f : 1);
        item->setCallback([this, skill = m_offered[i]] { explain(skill); });
        m_board->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST - 2), 1);
    }
    m_board->addChild(createButton(
        rzresource::common::OK_STR,
        (isSmall ? TEAMSKILL_GET_SKILL_10PIECES_OK_BUTTON : TEAMSKILL_GET_SKILL_OK_BUTTON)
            .getPoint(),
        [this] {
            SoundManager::playTapSE();
            showAll();
        }));
}

// Plays the tap sound itself, so callers don't have to.
void TeamSkillLayer::explain(const TeamSkill& skill) {
    SoundManager::playTapSE();
    const auto close = m_screen->popups().closing();
    m_screen->popups().show(SkillPopups::createTeamSkillDetailPopup(
                                skill.id, skill.plus, false, close, ScreenPopups::BUTTON_PRIORITY),
                            close);
}

// ---- the choice ---------------------------------------------------------------------------------

void TeamSkillLayer::showAll() {
    // Must come before anything is drawn: it keeps the back key from calling showAll a second
    // time, holds back taps, and makes showChoice use the old levels.
    m_stage = Stage::Opening;
    // Takes the films, levels, tap areas and OK button of the news away in one go.
    m_board->removeFromParent();
    m_board = Node::create();
    addChild(m_board, 1);
    // The background and the icon have a node of their own so that the fade covers just them. The
    // plates are added when it has ended.
    Node* const ground = Node::create();
    m_board->addChild(ground);
    addChildAt(ground, safeCreateForCCSprite("teamskill_select_bg.png"),
               UtilityForKorvel::getGameWindowCenter());
    auto* icon = RZCharacterIconSprite::createAsChosen(*m_base);
    addChildAt(ground, icon, TEAMSKILL_SKILL_LIST_ICON.getCenterPoint());
    constexpr float kFade = 0.5f;
    UIAnimation::fadeInAll(ground, engine::Call::create([this] { addPlates(); }), kFade);
}

// Goes through the skill ids 1 to 10 in order, the id giving the place. A skill that the character
// can choose becomes a button; the others are plain dark plates.
void TeamSkillLayer::addPlates() {
    const Layout* const places[] = {&TEAMSKILL_SKILL_LIST_1, &TEAMSKILL_SKILL_LIST_2,
                                    &TEAMSKILL_SKILL_LIST_3, &TEAMSKILL_SKILL_LIST_4,
                                    &TEAMSKILL_SKILL_LIST_5, &TEAMSKILL_SKILL_LIST_6,
                                    &TEAMSKILL_SKILL_LIST_7, &TEAMSKILL_SKILL_LIST_8,
                                    &TEAMSKILL_SKILL_LIST_9, &TEAMSKILL_SKILL_LIST_10};
    constexpr float kWidth = 126;
    constexpr Point kToMiddle{59, 89};
    const auto& all = m_choice->getAll();
    std::vector<int> risen;  // skills that he had already
    for (int id = 1; id <= std::ssize(places); ++id) {
        const auto found = std::ranges::find(all, id, &TeamSkill::id);
        // A skill that he lacks gets level 0, which makes createPlate darken it.
        const TeamSkill skill = found == all.end() ? TeamSkill{id, 0} : *found;
        Sprite* plate = createPlate(skill);
        // Makes each plate 126 wide; one of 252 gets a scale of 0.5.
        const float scale = kWidth / plate->getContentSize().width;
        const Point place = places[id - 1]->getPoint() + kToMiddle;
        // Kept for later marks and films, which have to match the plate in place and size.
        m_plates[id] = {place, scale};
        if (found == all.end()) {
            plate->setScale(scale);
            addChildAt(m_board, plate, place);
            continue;
        }
        RZMenuItemSprite* item = RZMenuItemSprite::create(plate);
        item->setScale(scale);
        item->setPosition(place);
        item->setTapGuardEnabled(false);
        // Only the id is needed, as tap asks the choice for the skill's present state.
        item->setCallback([this, id = skill.id] { tap(id); });
        // The stage is checked here because explain doesn't do it, whereas tap and confirm do so
        // themselves.
        item->setLongTapTarget([this, skill] {
            if (m_stage == Stage::Choice) {
                explain(skill);
            }
        });
        m_board->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST - 2), 1);
        // A skill counts as risen if the power-up offered it and the choice already holds it
        // before any tap.
        if (isOffered(skill.id) && m_choice->isChosen(skill.id)) {
            risen.push_back(skill.id);
        }
    }
    constexpr Point kOk{160, 82};
    m_board->addChild(createButton(rzresource::common::OK_STR, kOk, [this] { confirm(); }));
    // The slots are drawn while the stage is still Opening, so they show the levels from before.
    // The lights come after, and the last of them brings the new levels.
    showChoice();
    lightRisen(risen);
}

bool TeamSkillLayer::isOffered(int skillId) const {
    return std::ranges::count(m_offered, skillId, &TeamSkill::id) > 0;
}

// Opens the choice for taps, at once if nothing has risen, otherwise when the last film has ended.
// Each id must have its entry in m_plates, which addPlates fills first.
void TeamSkillLayer::lightRisen(const std::vector<int>& skills) {
    if (skills.empty()) {
        m_stage = Stage::Choice;
        return;
    }
    SoundManager::playSE("se_movie_ship_light.ogg");
    // Shared by the callbacks, which outlive this call. It starts at the full number, so a film
    // that ends early can't finish the count: with three films it goes 2, 1, 0, and only the third
    // end goes on.
    const auto left = std::make_shared<size_t>(skills.size());
    for (const int id : skills) {
        const auto& [place, scale] = m_plates[id];
        light("teamskill_icon_choice_anim.ssd", place, scale, [this, left, skills] {
            if (--*left > 0) {
                return;
            }
            SoundManager::playSE("se_status_shield.ogg");
            // Set before showChoice, which would otherwise draw the old levels once more.
            m_stage = Stage::Choice;
            showChoice();
            for (const int risen : skills) {
                lightSlot(risen);
            }
        });
    }
}

// Builds the slots and the marks on the plates anew from the choice, rather than changing single
// parts. It can therefore be called after any change.
void TeamSkillLayer::showChoice() {
    if (m_slots) {
        m_slots->removeFromParent();
    }
    m_slots = Node::create();
    // Above the plates' buttons, which are at 1, so that the marks cover them.
    m_board->addChild(m_slots, 2);
    // A copy, so that putting in the old levels leaves the choice itself as it is.
    std::vector<TeamSkill> chosen = m_choice->getChosen();
    if (m_stage == Stage::Opening) {
        for (TeamSkill& skill : chosen) {
            // If a skill went from 2 to 3, the slot shows 2 during the opening and 3 once the
            // lights are over. A skill that the base didn't have keeps its new level.
            const auto before = std::ranges::find(m_base->optionSkills, skill.id, &TeamSkill::id);
            if (before != m_base->optionSkills.end()) {
                skill = *before;
            }
        }
    }
    for (size_t slot = 0; slot < std::min(m_choice->getSlotCount(), kFrames.size()); ++slot) {
        // Slots beyond the chosen skills get null and are drawn empty.
        const TeamSkill* const skill = slot < chosen.size() ? &chosen[slot] : nullptr;
        addSlot(*m_slots, *kFrames[slot], skill, m_base->isTeamSkillRelease(static_cast<int>(slot)),
                skill && isOffered(skill->id));
    }
    for (size_t slot = 0; slot < chosen.size(); ++slot) {
        const auto plate = m_plates.find(chosen[slot].id);
        // A chosen skill whose id is outside the ten places has a slot but no plate to mark.
        if (plate == m_plates.end()) {
            continue;
        }
        const auto& [place, scale] = plate->second;
        constexpr uint8_t kLight = 102;
        Sprite* shade = addShade(m_slots, place, kLight);
        shade->setScale(scale);
        const engine::Size size = shade->getContentSize();
        // The number on the plate is that of the slot, counted from 1: the first slot takes
        // teamskill_select_01.png.
        Sprite* number = safeCreateForCCSprite(formatText("teamskill_select_%02zu.png", slot + 1));
        number->setScale(scale);
        // The plate's place is its middle, so half the scaled size leads to its lower left corner.
        // A size of 200 by 40 at scale 0.5 gives a shift of 50 and 10.
        addChildAt(m_slots, number, place - Point{size.width / 2, size.height / 2} * scale, {0, 0});
    }
}

// Plays a film once over the board, then hides it and calls what is to follow, if anything.
void TeamSkillLayer::light(const char* file, const Point& place, float scale,
                           std::function<void()> then) {
    constexpr int kAbove = 3;
    RZSSPlayer* film = RZSSPlayer::create(file, 1);
    if (film) {
        film->setScale(scale);
        addChildAt(m_board, film, place);
        // Above the slots, which are at 2.
        film->setZOrder(kAbove);
    }
    playToEnd(film, [then = std::move(then)](Node* ended) {
        // Checked for null because the film may not have been created, and what follows must still
        // be able to run.
        if (ended) {
            ended->setVisible(false);
        }
        if (then) {
            then();
        }
    });
}

void TeamSkillLayer::lightSlot(int skillId) {
    const auto& chosen = m_choice->getChosen();
    // For a skill that isn't chosen, this is the number of chosen skills, which the check below
    // turns away. So a tap that takes a skill out lights no slot.
    const auto slot = std::ranges::find(chosen, skillId, &TeamSkill::id) - chosen.begin();
    if (slot < std::min(std::ssize(chosen), std::ssize(kFrames))) {
        constexpr Point kLower{0, 15};
        light("teamskill_icon_set_anim.ssd", kFrames[slot]->getCenterPoint() - kLower);
    }
}

// Puts a skill into the choice or takes it out. Taps before the opening has ended do nothing.
void TeamSkillLayer::tap(int skillId) {
    if (m_stage != Stage::Choice) {
        return;
    }
    // Asked before the tap, which may change the answer; it picks the sound for taking out or
    // putting in.
    const bool wasChosen = m_choice->isChosen(skillId);
    // The choice can refuse a tap. Then there is no sound and nothing is redrawn.
    if (m_choice->tap(skillId)) {
        SoundManager::playSE(wasChosen ? "se_tap_ok.ogg" : "se_status_shield.ogg");
        showChoice();
        lightSlot(skillId);
    }
}

// The character with his slots, as they will be.
Node* TeamSkillLayer::createChosen() const {
    static constexpr std::array kPlaces = {
        &TEAMSKILL_CONFIRM_SKILL_FRAME_1, &TEAMSKILL_CONFIRM_SKILL_FRAME_2,
        &TEAMSKILL_CONFIRM_SKILL_FRAME_3, &TEAMSKILL_CONFIRM_SKILL_FRAME_4,
        &TEAMSKILL_CONFIRM_SKILL_FRAME_5};
    Sprite* const frame = safeCreateForCCSprite(TEAMSKILL_FRAME.getFilename());
    auto* icon = RZCharacterIconSprite::createAsChosen(*m_base);
    addChildAt(frame, icon, TEAMSKILL_CONFIRM_SKILL_ICON.getCenterPoint());
    const auto& chosen = m_choice->getChosen();
    // The same limits as in showChoice, so the popup shows the same slots. None is marked as new
    // here; only the highest level is golden.
    for (size_t slot = 0; slot < std::min(m_choice->getSlotCount(), kPlaces.size()); ++slot) {
        addSlot(*frame, *kPlaces[slot], slot < chosen.size() ? &chosen[slot] : nullptr,
                m_base->isTeamSkillRelease(static_cast<int>(slot)), false);
    }
    return frame;
}

// Called by the OK button and by the back key, which also works during the opening; hence the
// check of the stage.
void TeamSkillLayer::confirm() {
    if (m_stage != Stage::Choice) {
        return;
    }
    SoundManager::playTapSE();
    const auto lost = m_choice->getLost();
    PopupButton yes = Popup::yes([this] { end(); });
    yes.isLate = !lost.empty();
    Popup popup{.title = text::CONFIRM_SELECT_TEAMSKILL_TITLE,
                .rows = {text::CONFIRM_SELECT_TEAMSKILL_LABEL, 8, createChosen(), 8,
                         lines({text::CONFIRM_SELECT_TEAMSKILL_WARNING_1,
                                text::CONFIRM_SELECT_TEAMSKILL_WARNING_2})},
                .buttons = {yes, Popup::no()}};
    // The alert is made only if something is lost, since without icons its box would warn of
    // nothing.
    if (!lost.empty()) {
        popup.add({8, createAlert(lost)});
    }
    popup.add({8});
    m_screen->popups().show(popup);
}

void TeamSkillLayer::end() {
    // The callback and the skills are copied first, because removing the layer may destroy it
    // together with its members. After that only these locals may be used.
    const auto chosen = m_chosen;
    const std::vector<TeamSkill> skills = m_choice->getChosen();
    removeFromParent();
    chosen(skills);
}

// The key is marked as handled in each case, even when confirm turns it away. During the news it
// skips what is left of them, and later it asks for confirmation, so it never closes the layer
// unasked.
void TeamSkillLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_stage == Stage::News) {
        SoundManager::playTapSE();
        showAll();
    } else {
        confirm();
    }
}
