/*
 * Builds a character's page in one pass. init sets three borrowed pointers, lays the ground, runs
 * the add steps one after another and then clears the pointers, so what a step reads of the
 * character has to be read during init. The steps choose between two records: whole() for what
 * belongs to the character altogether and shown() for what may differ by form. Steps leave out
 * what the character lacks, and the tables at the top tie a condition or skill to its button and
 * explanation. Taps go out through Actions or as an Explained value.
 */
#include "scenes/character/StatusPage.h"

#include "data/character/CharacterGrowth.h"
#include "data/character/CooperationSearch.h"
#include "data/character/EventCharacterBoosts.h"
#include "data/character/LevelMark.h"
#include "data/character/VersusForms.h"
#include "engine/Actions.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/character/SkillBlocks.h"
#include "text/character_detail.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/character/SkillSlots.h"
#include "ui/layout/characterdetail.h"
#include "ui/layout/common.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZNodeAnimator.h"

using engine::Node;
using engine::Point;
using engine::Rect;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
using namespace rzlayout::characterdetail;
namespace texts = rzresource::character_detail;

namespace {

using Detail = CharacterDataDetail;

// About half of 255 in all three channels, so the tint darkens an icon without giving it a hue.
constexpr engine::Color3 kLocked{128, 128, 128};

// Entry i is the place of star i + 1. The length of this table is also the upper limit of stars in
// addStars, so a new entry raises that limit by itself.
const rzlayout::Layout* const kStars[] = {&RARITY_1, &RARITY_2, &RARITY_3, &RARITY_4,
                                          &RARITY_5, &RARITY_6, &RARITY_7};

// The ways to exceed what others can do; a character shows the first that it has.
struct Exceeding {
    // Given to addTap, so that a tap on the button asks for this explanation.
    Explained what;
    // Receives the record of the whole character, even while one of his forms is on show.
    bool (*isOf)(const Detail& character);
    const char* button;
    // What bursts behind the button, and the sign that swells on it.
    std::string (*burst)(const Detail& character);
    // addExceeding tests only burst, and letBurst then calls both functions, so an entry has to
    // set both or neither.
    std::string (*sign)(const Detail& character);
};

// Gives the part of a file name that stands for the attribute. Attributes count from 1, so 3 takes
// kWords[2], "speed". Outside 1 to 5 a character with a change skill gets "wchara" and the others
// fall back to "power", so the result is never empty.
std::string attributeWord(const Detail& character) {
    constexpr const char* kWords[] = {"power", "skill", "speed", "heart", "wisdom"};
    const int attribute = character.attribute;
    return attribute >= 1 && attribute <= 5 ? kWords[attribute - 1]
           : character.hasChangeSkill()     ? "wchara"
                                            : "power";
}

// The order is the priority: with both an extraExceedSkill and a versusSkill, a character shows
// ExceedMultiple. The lambdas capture nothing, as they have to convert to plain function pointers,
// so all they know of the character is the record passed in.
const Exceeding kExceedings[] = {
    {Explained::ExceedMultiple,
     [](const Detail& character) { return character.extraExceedSkill.has_value(); },
     "character_detail_ex_btn.png", [](const Detail&) -> std::string { return "ef_cross_ex.png"; },
     [](const Detail&) -> std::string { return "characterbox_icon_ex_ef.png"; }},
    {Explained::ExceedType,
     [](const Detail& character) { return character.exceedCharacterTypeSkill.has_value(); },
     "character_detail_supertype_btn.png",
     [](const Detail& character) {
         // Type 2 gives "ef_cross_supertype_02.png". The zero is part of the pattern and not
         // padding, so a type of two digits would give a name with three.
         return formatText("ef_cross_supertype_0%d.png", character.exceedCharacterType);
     },
     [](const Detail& character) {
         return formatText("characterbox_icon_supertype_ef_0%d.png", character.exceedCharacterType);
     }},
    {Explained::VersusSkill,
     [](const Detail& character) {
         // A whole with versus children counts too, even if he has no versus skill of his own.
         return character.versusSkill || character.hasVersusChildCharacters;
     },
     "character_detail_vs_btn.png", nullptr, nullptr},
    {Explained::ExceedAttribute,
     [](const Detail& character) { return character.exceedTrademarkSkill.has_value(); },
     "character_detail_cho_btn.png",
     [](const Detail& character) { return "ef_cross_" + attributeWord(character) + ".png"; },
     [](const Detail& character) {
         return "characterbox_icon_cho_ef_" + attributeWord(character) + ".png";
     }},
};

// Returns an entry of the static table, which the caller may keep but doesn't own, or null if the
// character exceeds in no way. addHead and addExceeding both ask here, so the icon, the width of
// the name and the button agree.
const Exceeding* exceedingOf(const ShownCharacter& character) {
    // The two of a pair that changes places only exceed together.
    if (character.form > 0 && character.whole->hasChangeSkill()) {
        return nullptr;
    }
    for (const Exceeding& each : kExceedings) {
        // Since the whole is tested, a form shows the same button as the whole unless the rule for
        // pairs above has ruled it out.
        if (each.isOf(*character.whole)) {
            return &each;
        }
    }
    return nullptr;
}

// Adds two endless animations as children of the button, so they move and disappear with it. Both
// functions of the entry have to be set, as they are called without a test.
void letBurst(Node* button, const Exceeding& exceeding, const Detail& character) {
    // One round of the burst takes 0.75 + 0.5 + 0.7 = 1.95 seconds, and one of the sign 0.5 + 0.5
    // + 0.95 = 1.95. That keeps the two in step over any number of rounds, so a change to one
    // duration needs a matching change in the other sequence.
    constexpr float kRest = 0.7f;
    // Measured from the button's own corner, because the pictures become its children.
    const Point middle = UtilityForKorvel::getNodeCenter(button->getContentSize());
    Node* burst = addChildAt(button, safeCreateForCCSprite(exceeding.burst(character)), middle);
    // A round ends with the picture at 1.5 times its size and faded out. The two steps of no
    // duration bring it back to size 0 and full opacity, without which later rounds would have
    // nothing to show.
    burst->runAction(engine::RepeatForever::create(
        engine::Sequence::create({engine::ScaleTo::create(0, 0), engine::FadeIn::create(0),
                                  engine::ScaleTo::create(0.75f, 1.5f),
                                  engine::FadeOut::create(0.5f), engine::Delay::create(kRest)})));
    Node* sign = addChildAt(button, safeCreateForCCSprite(exceeding.sign(character)), middle);
    // Each round ends at scale 1, where the next one begins, so the sign doesn't jump when it
    // repeats.
    sign->runAction(engine::RepeatForever::create(engine::Sequence::create(
        {engine::ScaleTo::create(0.5f, 1.1f), engine::ScaleTo::create(0.5f, 1),
         engine::Delay::create(0.95f)})));
}

// Parts of a fight that some potential skills have.
struct SpecialAction {
    // Given to addTap as the explanation that a tap asks for.
    Explained what;
    // Points to a member and not to a value, so one loop can read a different skill of whichever
    // record it is given.
    Detail::SpecialPotentialSkill Detail::*skill;
    // The %s becomes empty for a raised skill and "_off" for one that isn't raised yet.
    const char* button;
};
// The buttons stand on the page from top to bottom in this order.
const SpecialAction kSpecialActions[] = {
    {Explained::LastTap, &Detail::lastTap, "character_detail_lasttapskill_btn%s.png"},
    {Explained::SuperCooperation, &Detail::superCooperation,
     "character_detail_supercoop_btn%s.png"},
    {Explained::RushAttack, &Detail::rushAttack, "character_detail_RushAttack_btn%s.png"},
    {Explained::SuperCooperationBoost, &Detail::superCooperationBoost,
     "character_detail_SuperCooperationBoost_btn%s.png"},
};

}  // namespace

StatusPage* StatusPage::create(const ShownCharacter& character, const CharacterVisit& visit,
                               const Actions& actions) {
    return engine::make<StatusPage>(character, visit, actions);
}

bool StatusPage::init(const ShownCharacter& character, const CharacterVisit& visit,
                      const Actions& actions) {
    if (!DetailBoard::init(actions.explain)) {
        return false;
    }
    // These are borrowed from the caller. They have to be set before isRare below and the add
    // steps, since whole(), shown() and isOthers() read through them without a test for null.
    m_character = &character;
    m_visit = &visit;
    m_actions = &actions;

    // The ground goes in before the other parts, which are to lie on it.
    Sprite* ground = SkillBlocks::createGround(
        character, isRare() ? SkillBlocks::Ground::RarePage : SkillBlocks::Ground::Page);
    addChildAt(this, ground, DETAIL_BOX.getPoint(), {0, 0});
    addStars();
    SkillBlocks::addMainSkills(*this, character);
    addHead();
    addValues();
    addLevel();
    addExperience();
    addCost();
    addSlots();
    addSupportSkill();
    addMemberSigns();
    addSpecialActions();
    addEventBoost();
    addFormButton();
    addTopRightButton();
    addExceeding();
    constexpr const char* kToSkills = "character_detail_charatag_btn_detailchange.png";
    // With the anchor {1, 0} the lower right corner stays at x = 322, and a wider picture would
    // grow to the left.
    Sprite* toSkills = addPicture(kToSkills, {322, 0}, {1, 0});
    addTap(toSkills->getBoundingBox(), actions.showSkills, toSkills);
    // The objects belong to the caller and may be gone by the time of a tap. A callback that runs
    // later therefore can't use whole(), shown() or m_actions and has to carry copies of what it
    // needs, as the one in addTopRightButton does.
    m_character = nullptr;
    m_visit = nullptr;
    m_actions = nullptr;
    return true;
}

// Chooses the ground and the box behind the number. Rarity alone isn't enough: a character of
// rarity 6 that isn't a normal one still gets the plain page.
bool StatusPage::isRare() const {
    constexpr int kRare = 5;
    return whole().isNormalCharacter() && whole().rarity >= kRare;
}

// ---- who he is ----------------------------------------------------------------------------------

void StatusPage::addStars() {
    // The clamp keeps the loop inside kStars: a rarity of 9 draws 7 stars, and a negative one
    // draws none.
    const int stars = std::clamp(whole().rarity, 0, static_cast<int>(std::size(kStars)));
    for (int i = 0; i < stars; ++i) {
        addPicture(*kStars[i]);
    }
    if (!whole().isRarityPlus) {
        return;
    }
    // Animations may fail to load. Each is tested on its own, so a missing one costs only itself.
    RZSSPlayer* plus = RZSSPlayer::create("super_evolution_characterdetail_plus.ssd", 1);
    if (plus) {
        // The count of stars is also the index of the next free place: after 4 stars the plus goes
        // to kStars[4], the fifth place. After 7 there is no free place, so the index stops at 6
        // and the plus lands on the last star.
        const rzlayout::Layout& next = *kStars[std::min<size_t>(stars, std::size(kStars) - 1)];
        addChildAt(this, plus, next.getPoint() + Point{5.5f, 6.5f});
        // All three tests fail only on the opening page of a visit from quests, for a character
        // that isn't a skill book. There the plus is left to play from its start; in the other
        // cases it is sent to its tail at once.
        if (!m_actions->isOpening || whole().isSkillBook() ||
            m_visit->from != CharacterVisit::From::Quests) {
            plus->tail();
        }
    }
    if (whole().isSkillBook()) {
        return;
    }
    if (RZSSPlayer* plate = RZSSPlayer::create("super_evolution_characterdetail_plate.ssd", 0)) {
        addChild(plate);
    }
    // Skill books have already returned, so the sound is added in just the case in which the plus
    // wasn't sent to its tail.
    if (m_actions->isOpening && m_visit->from == CharacterVisit::From::Quests) {
        if (RZSSPlayer* sound =
                RZSSPlayer::create("super_evolution_characterdetail_plate_se.ssd", 1)) {
            addChild(sound);
        }
    }
}

// The immersive icon is made from the whole and only for form 0. Other forms, and characters
// without such an illustration, get a normal icon from the record on show.
void StatusPage::addHead() {
    RZCharacterIconSprite* icon =
        whole().hasImmersiveIllust && m_character->form == 0
            ? UtilityForCharacter::createImmersiveCharacterIconSprite(whole(), CHARA_ICON_SMALL)
            : UtilityForCharacter::createNormalCharacterIconSprite(shown(), CHARA_ICON_SMALL);
    if (icon) {
        icon->addCanExceedAttributeIcon();
        icon->addCanExceedTypeIcon();
        icon->addCanExceedMultipleIcon();
        icon->addEffectPencilDeck();
        icon->changeVisibleExceedSkillSprite(exceedingOf(*m_character) != nullptr);
        icon->selfUpdate();
        addChild(icon);
    }
    // Characters without a positive logbook number get neither the number nor its box.
    if (whole().logbookId > 0) {
        addPicture(isRare() ? NUMBER_BOX_RARE : NUMBER_BOX);
        addPicture(COMMON_NO);
        addNumber(formatText(texts::COMMON_NO_FONT.get(), whole().logbookId),
                  texts::COMMON_NO_FONT.fontType.current(), COMMON_NO_FONT.getPoint(), {0, 0});
    }
    // The same test decides on the button in addExceeding, so a name gets the short layout just
    // when that button is there.
    const bool isNarrow = exceedingOf(*m_character) != nullptr;
    if (shown().subName.empty()) {
        addText(shown().name, isNarrow ? CHARA_NAME_ONE_LINE_SHORT : CHARA_NAME_ONE_LINE);
    } else {
        addText(shown().name, isNarrow ? CHARA_NAME_SHORT : CHARA_NAME);
        addText(shown().subName, isNarrow ? CHARA_NAME_KANA_SHORT : CHARA_NAME_KANA);
    }
}

// ---- his values ---------------------------------------------------------------------------------

void StatusPage::addValues() {
    const auto add = [this](int value, int plus, const rzlayout::Layout& place,
                            const rzlayout::Layout& plusPlace) {
        RZNodeAnimator* number =
            UtilityForCharacter::generateLabelForPlusOnAtlas(value, plus, place, plusPlace);
        number->setPosition(place.getPoint());
        number->startAnimation();
        addChild(number);
    };
    // The values follow the form on show, but the pluses come from the whole, so changing the form
    // changes the first number and keeps the added one.
    add(shown().health, whole().healthPlus, CHARA_HEALTH, CHARA_HEALTH_PLUS);
    add(shown().attackDamage, whole().attackDamagePlus, CHARA_ATTACK, CHARA_ATTACK_PLUS);
    add(shown().restoration, whole().restorationPlus, CHARA_RESTORATION, CHARA_RESTORATION_PLUS);
    addNumber(texts::COMBO, shown().comboNum, CHARA_COMBO);

    // Null means that there is no growth to tell of, and then the tap area is left out too. One
    // rectangle serves as the place of the node and as the area for taps, which keeps them
    // together.
    if (Node* const more = UtilityForCharacter::createGrowthInfo(whole())) {
        const Rect kPlace{263, 135, 51, 18};
        addChildAt(this, more, kPlace.origin(), {0, 0});
        addTap(kPlace, {Explained::LevelLimitBreakAndLuck});
    }
}

void StatusPage::addLevel() {
    const LevelMark mark = getLevelMark(whole());
    if (mark == LevelMark::Number) {
        // A level below 1 is shown as 1. addExperience treats the same case as having no
        // experience to show.
        addNumber(texts::LEVEL, std::max(whole().level, 1), LEVEL_NUMBER);
    } else {
        // Whatever mark isn't Number replaces the digits with a picture, centred where they would
        // stand. The highest level is printed beside it either way.
        addPicture(mark == LevelMark::Highest ? "common_lv_max.png" : "common_lv_max_02.png",
                   LEVEL_NUMBER.getCenterPoint());
    }
    addNumber(texts::MAXLEVEL, whole().maxLevel, MAX_LEVEL_NUMBER);
}

void StatusPage::addExperience() {
    // Experience is shown only for the player's own characters, and only from level 1 on.
    if (m_visit->owner != CharacterVisit::Owner::Mine || whole().level < 1) {
        return;
    }
    // At the highest level there is no next one to count towards, so the full gauge replaces both
    // the moving gauge and the number below it.
    if (whole().level >= whole().maxLevel) {
        addPicture(EXP_GAUGE_MAX);
        return;
    }
    addPicture(EXP_GAUGE_BG);
    engine::ProgressTimer* gauge = UtilityForLayout::createProgressTimerFromRZLayout(EXP_GAUGE);
    gauge->setPercentage(whole().getNowExpRateFromNowLevelStart());
    addChild(gauge);
    addPicture(NEXT_LEVEL);
    addNumber(formatText(texts::NEXT_LEVEL.get(), whole().getNextExpFromNow()),
              texts::NEXT_LEVEL.fontType.current(), NEXT_LEVEL.getCenterPoint(), {0.5f, 0.5f});
}

void StatusPage::addCost() {
    // A member of a pair can't be in a crew alone.
    const bool isByForm = VersusForms::haveDifferentCosts(whole());
    // If the costs differ by form, the versus whole shows "-" and a form shows its own cost. If
    // they don't, the cost of the whole is shown in both cases.
    if (m_character->isVersusWhole() && isByForm) {
        addNumber("-", texts::COST.fontType.current(), COST_NUMBER.getCenterPoint());
    } else {
        addNumber(texts::COST, (isByForm ? shown() : whole()).cost, COST_NUMBER);
    }
}

// ---- his skills ---------------------------------------------------------------------------------

void StatusPage::addSlots() {
    constexpr float kSlot = 30;
    constexpr float kMore = 3;
    const std::vector<SkillSlot> skills = getTeamSkillSlots(*m_character);
    const Point right = TEAM_SKILL_ICON_R.getPoint();
    // With 3 skills the width is 3 * 30 + 3 = 93, and the area below runs from 108 to 15 units
    // left of the anchor point.
    const float width = kSlot * static_cast<float>(skills.size()) + kMore;
    if (!skills.empty()) {
        // A tap on an empty slot explains nothing, but doesn't leave the screen either.
        addBlankArea({right.x - kSlot / 2 - width, right.y - 14, width, 45});
    }
    addSkillSlots(*this, skills, right, Explained::TeamSkill);
    addSkillSlots(*this, getPotentialSkillSlots(*m_character), POTENTIAL_SKILL_ICON_R.getPoint(),
                  Explained::PotentialSkill);
}

// True also while the support skill is still locked, but not for the characters of others.
// addSpecialActions asks the same question to know whether a sign stands above its buttons.
bool StatusPage::hasSupportSign() const {
    return (whole().hasSupportSkill() || whole().lockedSupportSkill) && !isOthers();
}

void StatusPage::addSupportSkill() {
    if (!hasSupportSign()) {
        return;
    }
    // Level 0 stands for a support skill that he doesn't have yet. If there are several, only the
    // first one counts here.
    const int level = whole().supportSkills.empty() ? 0 : whole().supportSkills.front().level;
    // Without member skills the support skill moves to their place.
    const Point shift{whole().firstMemberSkill ? 0.0f : 29.0f, 0};
    const Point place = SUPPORT_SKILL_ICON.getPoint() + shift;
    addPicture(SUPPORT_SKILL_ICON_BG.getFilename(), SUPPORT_SKILL_ICON_BG.getPoint() + shift,
               {0.5f, 0});
    Sprite* icon = addPicture(formatText(SUPPORT_SKILL_ICON.getFilename(), level > 0 ? "" : "_off"),
                              place, {0.5f, 0});
    if (level > 0) {
        addNumber(std::to_string(level), SLOT_LEVEL_FONT, place + Point{0, 4}, {0.5f, 0});
    }
    // Two different cases end in the lock. At level 0 the icon is already the "_off" picture and
    // has no number. A skill of level 3 that isn't released keeps its normal picture and its
    // number, and only the tint and the lock show that it can't be used.
    if (!whole().isSupportSkillRelease() || level == 0) {
        icon->setColor(kLocked);
        addPicture("character_detail_icon_lock_ability.png", place + Point{13, 29});
    }
    addTap(icon->getBoundingBox(), {Explained::SupportSkill});
}

// The versus whole gets no signs. In other cases they come from the record on show, so they change
// with the form.
void StatusPage::addMemberSigns() {
    if (m_character->isVersusWhole()) {
        return;
    }
    Point place = MEMBER_SKILL_ICON.getPoint();
    for (const auto* skill : {&shown().firstMemberSkill, &shown().secondMemberSkill}) {
        if (*skill) {
            addPicture(formatText(MEMBER_SKILL_ICON.getFilename(), (*skill)->skillType), place,
                       {0, 0});
            // The place moves only after a sign was drawn, so a second member skill without a
            // first one takes the upper place.
            place.y -= 15;
        }
    }
}

void StatusPage::addSpecialActions() {
    constexpr float kApart = 40;
    // They begin higher without signs of support or member skills above them.
    Point place{297, hasSupportSign() || whole().firstMemberSkill ? 360.0f : 398.0f};
    for (const SpecialAction& action : kSpecialActions) {
        // The skill may belong to another record than the one on show. Its level has to be read
        // from that same owner, which is why the owner is kept for the test of isRaised.
        const Detail& owner = m_character->getOwner(action.skill);
        const auto& skill = owner.*action.skill;
        // A skill without levels is one that the character doesn't have, unlike one that he has
        // but hasn't raised, which still gets its "_off" button and its explanation.
        if (skill.levels.empty()) {
            continue;
        }
        const bool isRaised = owner.getPotentialSkillLevel(skill) > 0;
        Sprite* button =
            addPicture(formatText(action.button, isRaised ? "" : "_off"), place, {0.5f, 0});
        addTap(button->getBoundingBox(), {action.what}, button);
        // Only a drawn button moves the place, so skipped ones leave no gap: below a support sign
        // the buttons stand at 360, 320, 280 and so on.
        place.y -= kApart;
    }
}

void StatusPage::addExceeding() {
    const Exceeding* exceeding = exceedingOf(*m_character);
    if (!exceeding) {
        return;
    }
    Sprite* button = addPicture(exceeding->button, EXCEED_ATTRIBUTE_SKILL_BUTTON.getPoint());
    // The entry for versus skills has no pictures to burst, so its button stays still.
    if (exceeding->burst) {
        // The whole is passed because exceedingOf tested it; the type or attribute in the file
        // names then belongs to the skill that was found.
        letBurst(button, *exceeding, whole());
    }
    addTap(button->getBoundingBox(), {exceeding->what}, button);
}

// ---- more about him -----------------------------------------------------------------------------

void StatusPage::addEventBoost() {
    // Events name the character by his whole, not by one of his forms.
    if (EventCharacterBoosts::findTold(whole().characterId)) {
        Sprite* sign = addPicture(EVENT_BOOST_DETAIL_BUTTON);
        addTap(sign->getBoundingBox(), {Explained::EventBoost});
    }
}

// Offers the change of form only for characters that don't belong to others. The help button of
// addTopRightButton has no such limit, so the forms of others are still explained.
void StatusPage::addFormButton() {
    if (!whole().hasForms() || isOthers()) {
        return;
    }
    constexpr Point kPlace{70, 172};
    Sprite* button = addPicture("common_button_charachange.png", kPlace, {0, 0});
    addTap(button->getBoundingBox(), m_actions->changeForm, button);
}

// Two buttons share this one place, and forms come first: a character with forms gets their help,
// and only one without forms can get the button for combinations.
void StatusPage::addTopRightButton() {
    const bool hasForms = whole().hasForms();
    if (m_visit->isPreview || (!hasForms && !hasCooperationPatterns())) {
        return;
    }
    RZCommonButton* button = RZCommonButton::createSmallButton(
        "", RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL,
        &rzlayout::common::TITLE_FUNCTION_CHARACTER_DETAIL_BUTTON);
    if (hasForms) {
        // Child characters mark a pair; without them the forms are explained as two forms of one
        // character.
        const bool isPair = whole().hasChildCharacters;
        button->setTextLabelSprite(safeCreateForCCSprite(
            isPair ? "multiplecharacter_btn_help.png" : "character_detail_vs_btn_help.png"));
        // Copies the function and the flag instead of capturing the page, since m_actions is null
        // again by the time of a tap.
        button->setCallback([ask = m_actions->explain, isPair] {
            ask({isPair ? Explained::Pair : Explained::TwoForms});
        });
    } else {
        button->setTextLabelSprite(safeCreateForCCSprite(texts::COOPERATION_BUTTON));
        // The test at the top names no character, while this one does. The button can therefore be
        // there but disabled, for a character without a combination of his own.
        button->setEnabled(hasCooperationPattern({whole().characterId}));
        button->setCallback(m_actions->showCombinations);
    }
    addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
}
