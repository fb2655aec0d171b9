/*
 * Builds a popup of a gacha's recommended characters, one page for each that has a record, in a
 * pager with two arrows. The pager holds a page's ground node, while the content node on it is
 * discarded and drawn anew when the player turns to another form. Button handlers keep a page's
 * index in m_pages and look the page up at the tap, so the vector's order must stay as init leaves
 * it. Touch priorities step down from POPUP: the pager by one, page buttons by two, arrows by
 * three.
 */
#include "scenes/gacha/RecommendedCharacters.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNPager.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/bar.h"
#include "ui/layout/characterdetail.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/skill/SkillExplanations.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMaskLayer.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using lussetApp::ui::WNPager;
namespace place = rzlayout::bar;

namespace {

constexpr engine::Size kPage{320, 352};

// Which plates lie under the skills; a special that is a film has its own.
const rzlayout::Layout& frameOf(const ShownCharacter& shown) {
    // A row is the plate number less one, and the second column is for an isActionSkill of 1, so
    // plate 5 with such a skill is kFrames[4][1]. A new plate needs both entries and a branch
    // below.
    static const rzlayout::Layout* const kFrames[][2] = {
        {&place::FEATURED_CHARACTER_INFO_BASE_1, &place::FEATURED_CHARACTER_INFO_BASE_ACTION_1},
        {&place::FEATURED_CHARACTER_INFO_BASE_2, &place::FEATURED_CHARACTER_INFO_BASE_ACTION_2},
        {&place::FEATURED_CHARACTER_INFO_BASE_3, &place::FEATURED_CHARACTER_INFO_BASE_ACTION_3},
        {&place::FEATURED_CHARACTER_INFO_BASE_4, &place::FEATURED_CHARACTER_INFO_BASE_ACTION_4},
        {&place::FEATURED_CHARACTER_INFO_BASE_5, &place::FEATURED_CHARACTER_INFO_BASE_ACTION_5},
        {&place::FEATURED_CHARACTER_INFO_BASE_6, &place::FEATURED_CHARACTER_INFO_BASE_ACTION_6},
        {&place::FEATURED_CHARACTER_INFO_BASE_7, &place::FEATURED_CHARACTER_INFO_BASE_ACTION_7},
    };
    const CharacterDataDetail& character = *shown.record;
    const CharacterDataDetail& whole = *shown.whole;
    // Asked of the whole, not of the form shown. The first match below wins: form 1 gets plate 3
    // if the whole has an exceedTrademarkSkill, while form 0 with that skill on its own record
    // gets plate 4.
    const bool exceedsWithOthers =
        whole.exceedTrademarkSkill || whole.exceedCharacterTypeSkill || whole.extraExceedSkill;
    // The lowest plate tells of the pair's change, whoever of the two is shown.
    const int frame = shown.form > 0 && exceedsWithOthers  ? 3
                      : character.exceedTrademarkSkill     ? 4
                      : character.versusSkill              ? 5
                      : character.exceedCharacterTypeSkill ? 6
                      : character.extraExceedSkill         ? 7
                      : whole.hasChildCharacters           ? 3
                      : character.hasMemberSkill()         ? 2
                                                           : 1;
    return *kFrames[frame - 1][character.isActionSkill == 1 ? 1 : 0];
}

}  // namespace

RecommendedCharacters* RecommendedCharacters::create(RZNormalScene& screen,
                                                     const OfferedGasha& gasha) {
    return engine::make<RecommendedCharacters>(screen, gasha);
}

bool RecommendedCharacters::init(RZNormalScene& screen, const OfferedGasha& gasha) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    setTouchPriority(TouchPriority::POPUP);
    addBlackLayer();
    // A character without a record is skipped, so an index in m_pages can differ from the place in
    // gasha.recommended. Drawing waits for a second loop, because the pager has to be told at its
    // creation whether there are enough pages to loop.
    for (const RecommendedCharacter& one : gasha.recommended) {
        const auto record =
            CharacterVisit::onOffer()
                .ofKind(one.characterId, {.levelLimitBreaks = one.levelLimitBreaks,
                                          .illustCharacterId = one.illustCharacterId,
                                          .effectPencilStep = one.effectPencilStep})
                .character;
        if (record) {
            Node* ground = Node::create();
            ground->setContentSize(kPage);
            m_pages.push_back({one, ShownCharacter(record, 0), ground});
        }
    }
    constexpr size_t kFewestForLoop = 3;
    m_pager = WNPager::create(kPage, m_pages.size() >= kFewestForLoop);
    // The layout's y serves as the upper edge, so the page height is taken off: a y of 400 would
    // put the pager at 400 - 352 = 48.
    m_pager->setPosition({0, place::FEATURED_CHARACTER_POPUP_POSITION.getPoint().y - kPage.height});
    m_pager->setNextIndexLengthPer(1 / 20.0f, 1);
    m_pager->setTouchPriority(TouchPriority::POPUP - 1);
    for (Page& page : m_pages) {
        build(page);
        m_pager->addItem(page.ground);
    }
    addChild(m_pager, 1);
    addArrow(place::FEATURED_CHARACTER_POPUP_LEFT_ARROR, -1);
    addArrow(place::FEATURED_CHARACTER_POPUP_RIGHT_ARROR, 1);
    return true;
}

// The area to tap has a fixed size of its own, so it is there even if the arrow's film can't be
// created.
void RecommendedCharacters::addArrow(const rzlayout::Layout& layout, int direction) {
    constexpr engine::Size kArrow{48, 60};
    Node* area = Node::create();
    area->setContentSize(kArrow);
    if (RZSSPlayer* arrow = RZSSPlayer::create(layout.getFilename(), 0)) {
        arrow->setPosition(UtilityForKorvel::getNodeCenter(kArrow));
        area->addChild(arrow);
    }
    auto* item = RZMenuItemSprite::create(area);
    item->setPosition(layout.getPoint());
    item->setTapGuardEnabled(false);
    item->setCallback([this, direction] {
        const int count = static_cast<int>(m_pages.size());
        // count is added before the remainder so that a step back from page 0 isn't negative: with
        // 4 pages, (0 - 1 + 4) % 4 is 3, and forward from the last, (3 + 1 + 4) % 4 is 0. This
        // goes round even when the pager itself was made without a loop.
        const int next = (static_cast<int>(m_pager->getIndex()) + direction + count) % count;
        SoundManager::playTapSE();
        m_pager->setIndex(static_cast<unsigned>(next), true);
    });
    addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::POPUP - 3), 2);
}

// Draws the page from page.shown. Only content is replaced, so the pager's item stays the same
// node through a change of forms. Within content the texts lie at depth 1, the ribbon at 3 and the
// buttons at 4.
void RecommendedCharacters::build(Page& page) {
    if (page.content) {
        page.content->removeFromParent();
    }
    page.content = Node::create();
    page.ground->addChild(page.content);
    Sprite* ground =
        UtilityForLayout::safeCreateForCCSprite(place::FEATURED_CHARACTER_BG.getFilename());
    ground->setAnchorPoint({0, 0});
    page.content->addChild(ground);
    addFigure(page);
    addSkills(page);
    addButtons(page);
    if (!page.recommended.ribbon.empty()) {
        Sprite* ribbon = UtilityForLayout::safeCreateForCCSprite(page.recommended.ribbon);
        ribbon->setPosition(place::FEATURED_CHARACTER_RECOMMEND_SPRITE.getPoint());
        page.content->addChild(ribbon, 3);
    }
}

// Only the style goes by the form: those of some have no such picture.
void RecommendedCharacters::addFigure(Page& page) {
    const CharacterDataDetail& character = *page.shown.whole;
    const engine::Rect area = place::FEATURED_CHARACTER_SPRITE.getRect();
    const int illust = page.recommended.illustCharacterId;
    Sprite* figure = illust > 0
                         ? UtilityForCharacter::createImmersiveCharacterEntireSprite(
                               character.characterId, illust)
                         : UtilityForCharacter::createCharacterEntireSprite(character.characterId);
    figure->setScale(0.55f);
    // The figure becomes a child of the mask, so its position counts from the mask's corner, not
    // the page's. In an area of 200 by 200 it stands at (102, 84), slightly right of the middle
    // and below it.
    figure->setPosition({area.size().width / 2 + 2, area.size().height / 2 - 16});
    RZMaskLayer* mask = RZMaskLayer::create(area.size());
    mask->setPosition(area.origin());
    mask->addChild(figure);
    page.content->addChild(mask);
    // A style of 0 or less has no icon. The number is padded to two digits, so style 3 loads
    // characterdetail_style_icon_03.png.
    if (const int number = page.shown.record->piratesStyle; number > 0) {
        Sprite* style = UtilityForLayout::safeCreateForCCSprite(
            formatText("characterdetail_style_icon_%02d.png", number));
        UtilityForKorvel::addChildAt(page.content, style,
                                     place::FEATURED_CHARACTER_STYLE.getPoint(), {0, 1});
    }
    // The layout gives the first star's place and, by its width, the step to the next. With a
    // width of 10 and a rarity of 5 the stars stand 0 to 40 to the right of it, and the plus at 5
    // * 10 + 5.5 = 55.5.
    const Point first = place::FEATURED_CHARACTER_RARITY.getPoint();
    const float width = place::FEATURED_CHARACTER_RARITY.getRect().size().width;
    for (int i = 0; i < character.rarity; ++i) {
        Sprite* star =
            UtilityForLayout::safeCreateForCCSprite(place::FEATURED_CHARACTER_RARITY.getFilename());
        UtilityForKorvel::addChildAt(page.content, star,
                                     {first.x + width * static_cast<float>(i), first.y}, {0, 0.5f});
    }
    RZSSPlayer* plus = character.isRarityPlus
                           ? RZSSPlayer::create("super_evolution_characterdetail_plus.ssd", 1)
                           : nullptr;
    if (plus) {
        plus->tail();
        plus->setPosition(first + Point{width * static_cast<float>(character.rarity) + 5.5f, 0});
        page.content->addChild(plus);
    }
}

// Texts come from the record of the form shown, except the change skill, which is read from the
// whole. Those made are gathered in one list first, because syncSequenceFrame takes them all
// together before they are started.
void RecommendedCharacters::addSkills(Page& page) {
    const CharacterDataDetail& character = *page.shown.record;
    const CharacterDataDetail& whole = *page.shown.whole;
    page.content->addChild(UtilityForLayout::createSpriteFromRZLayout(frameOf(page.shown)));
    std::vector<RZSlideText*> texts;
    // Empty words make no text and stay out of the list, so callers needn't test for them.
    const auto add = [&](const std::string& words, const rzlayout::Layout& layout) {
        if (!words.empty()) {
            texts.push_back(RZSlideText::create(words, layout));
            page.content->addChild(texts.back(), 1);
        }
    };
    add(character.name, character.subName.empty() ? place::FEATURED_CHARACTER_NAME_ONE_LINE
                                                  : place::FEATURED_CHARACTER_NAME);
    add(character.subName, place::FEATURED_CHARACTER_SUB_NAME);
    if (character.ability) {
        // The layout is chosen by the same isActionSkill test as the plate in frameOf, so the two
        // have to change together.
        add(character.ability->name + character.ability->subName,
            character.isActionSkill == 1 ? place::FEATURED_CHARACTER_MOVIE_ACTION_SKILL_NAME_TEXT
                                         : place::FEATURED_CHARACTER_SKILL_NAME_TEXT);
        add(character.ability->description, place::FEATURED_CHARACTER_SKILL_DESCRIPTION_TEXT);
    }
    if (character.leaderSkill) {
        add(character.leaderSkill->name + character.leaderSkill->subName,
            place::FEATURED_CHARACTER_LEADER_SKILL_NAME_TEXT);
        add(character.leaderSkill->description,
            place::FEATURED_CHARACTER_LEADER_SKILL_DESCRIPTION_TEXT);
    }
    // One plate is left, for the skill that is most his own.
    const std::optional<SkillInfo>* const last =
        character.exceedTrademarkSkill       ? &character.exceedTrademarkSkill
        : character.exceedCharacterTypeSkill ? &character.exceedCharacterTypeSkill
        : character.extraExceedSkill         ? &character.extraExceedSkill
        : whole.changeSkill                  ? &whole.changeSkill
        : character.versusSkill              ? &character.versusSkill
                                             : &character.firstMemberSkill;
    // The chain ends in the member skill without a test, so last is never null but may point at an
    // empty optional. The first filled entry wins: an extraExceedSkill is shown even if the whole
    // has a changeSkill.
    if (*last) {
        add((*last)->description, place::FEATURED_CHARACTER_MEMBER_SKILL_DESCRIPTION_TEXT);
    }
    RZSlideText::syncSequenceFrame(texts);
    for (RZSlideText* const text : texts) {
        text->startInnerScheduler();
    }
}

void RecommendedCharacters::addButton(Page& page, const std::string& file, const Point& where,
                                      std::function<void()> action) {
    auto* item = RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(file));
    item->setAnchorPoint({0, 0});
    item->setPosition(where);
    item->setCallback([action = std::move(action)] {
        SoundManager::playTapSE();
        action();
    });
    addMenu(page, item);
}

// The menu hangs on content, so build removes a page's buttons together with the rest.
void RecommendedCharacters::addMenu(Page& page, RZMenuItemSprite* item) {
    page.content->addChild(packageListButtons({item}, TouchPriority::POPUP - 2), 4);
}

void RecommendedCharacters::addButtons(Page& page) {
    const ShownCharacter& shown = page.shown;
    const CharacterDataDetail& character = *shown.record;
    // Found by the distance from the start of the vector, so page must be an element of m_pages
    // and not a copy. For the third page it is 2.
    const size_t index = static_cast<size_t>(&page - m_pages.data());
    auto* icon = RZCharacterIconSprite::createImmersiveCharacterIcon(character);
    icon->addCanExceedAttributeIcon();
    icon->addCanExceedTypeIcon();
    icon->addCanExceedMultipleIcon();
    icon->addEffectPencilDeck();
    auto* item = RZMenuItemSprite::create(icon);
    constexpr float kIconScale = 0.7f;
    item->setScale(kIconScale);
    item->setPosition(place::FEATURED_CHARACTER_ICON.getPoint());
    item->setCallback([this, index] {
        SoundManager::playTapSE();
        const RecommendedCharacter& one = m_pages[index].recommended;
        // The pencil step is dropped when limit breaks are offered, and the breaks aren't passed
        // on: 2 breaks with step 3 give step 0, no breaks with step 3 keep 3. The info button
        // below passes both values as they are.
        CharacterVisit::recommended()
            .ofKind(one.characterId,
                    {.illustCharacterId = one.illustCharacterId,
                     .effectPencilStep = one.levelLimitBreaks > 0 ? 0 : one.effectPencilStep})
            .open(*m_screen);
    });
    addMenu(page, item);
    // A finalCharacterId of 0 or less means no info button. The film only shows the sign; a
    // separate blank item takes the tap and is added even if the film can't be created.
    if (page.recommended.finalCharacterId > 0) {
        const rzlayout::Layout& info = place::FEATURED_CHARACTER_POPUP_INFO_BUTTON;
        if (RZSSPlayer* sign = RZSSPlayer::create(info.getFilename(), 0)) {
            sign->setPosition(info.getCenterPoint());
            page.content->addChild(sign, 4);
        }
        auto* item = UtilityForLayout::createBlankRZMenuItemFromRZLayout(info);
        item->setCallback([this, index] {
            SoundManager::playTapSE();
            const RecommendedCharacter& one = m_pages[index].recommended;
            CharacterVisit::highest()
                .ofKind(one.finalCharacterId, {.levelLimitBreaks = one.levelLimitBreaks,
                                               .illustCharacterId = one.illustCharacterId,
                                               .effectPencilStep = one.effectPencilStep})
                .open(*m_screen);
        });
        addMenu(page, item);
    }
    addButton(page, place::FEATURED_CHARACTER_CLOSE_BUTTON.getFilename(),
              place::FEATURED_CHARACTER_CLOSE_BUTTON.getPoint(), [this] { close(); });
    const Point change = place::FEATURED_MULTIPLE_CHARACTER_CHANGE_BUTTON.getPoint();
    const bool hasForms = shown.whole->hasChildCharacters || shown.whole->hasVersusChildCharacters;
    if (hasForms) {
        // The button makes room for the support skill: with change.x at 100 it moves to 80 and the
        // support button stands at 98. Without that skill it stays at 100.
        addButton(page, place::FEATURED_MULTIPLE_CHARACTER_CHANGE_BUTTON.getFilename(),
                  {change.x - (character.hasSupportSkill() ? 20.0f : 0.0f), change.y},
                  [this, index] {
                      Page& turned = m_pages[index];
                      turned.shown = ShownCharacter(turned.shown.whole, turned.shown.getNextForm());
                      build(turned);
                  });
    }
    struct Skill {
        bool isThere;
        const char* picture;
        Explained what;
    };
    // getOwner names the record from which this skill is to be read, which needn't be the one
    // shown. A skill without levels counts as absent.
    const auto has = [&shown](auto skill) {
        return !(shown.getOwner(skill).*skill).levels.empty();
    };
    // The buttons are placed in this order from the top down. The support skill must stay first,
    // as the starting height below is chosen for it.
    const Skill skills[] = {
        {character.hasSupportSkill(), "characterdetail_support.png", Explained::SupportSkill},
        {has(&CharacterDataDetail::lastTap), "character_detail_lasttapskill_btn.png",
         Explained::LastTap},
        {has(&CharacterDataDetail::superCooperation), "character_detail_supercoop_btn.png",
         Explained::SuperCooperation},
        {has(&CharacterDataDetail::rushAttack), "character_detail_RushAttack_btn.png",
         Explained::RushAttack},
        {has(&CharacterDataDetail::superCooperationBoost),
         "character_detail_SuperCooperationBoost_btn.png", Explained::SuperCooperationBoost},
    };
    constexpr float kStep = 25;
    // The support skill stands beside the change of forms, the others below.
    float y = hasForms && !character.hasSupportSkill() ? change.y - kStep : change.y;
    // Only skills that are there use up a step, so no gaps are left. With change.y at 100, forms
    // and a support skill put the support button at 100 and the next at 75; forms without it start
    // at 75; without forms the first stands at 100.
    for (const Skill& skill : skills) {
        if (skill.isThere) {
            addButton(page, skill.picture, {change.x - 2, y}, [this, index, what = skill.what] {
                explain(*m_screen, m_pages[index].shown, {.what = what, .isOnOffer = true});
            });
            y -= kStep;
        }
    }
}

// Serves both the back key and the close button. The removal comes last because it may destroy the
// popup, after which no member could be used.
void RecommendedCharacters::close() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    SoundManager::playTapSE();
    removeFromParent();
}
