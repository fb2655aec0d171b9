/*
 * Turns the season's rules into text and shows them in two places: a popup with a page of rules
 * and a page of boosted characters, and a sliding line in the crew editor. Both take their wording
 * from CoopRules::describe(), so a rule reads the same in each. The season comes from CoopEvent
 * and may be missing, in which case the texts stay empty but the frame around them is still built.
 * The editor gets its line through crewKind(), and the button beside that line opens the popup.
 */
#include "scenes/coop/CoopRules.h"

#include <algorithm>
#include <array>
#include <memory>
#include <span>

#include "data/coop/CoopEvent.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventCharacterBoostModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/QuestCrews.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/multi_quest_event_rule_popup.h"
#include "ui/character/BoostCard.h"
#include "ui/coop/CoopParts.h"
#include "ui/layout/multi_quest_event_deck_edit_scene.h"
#include "ui/layout/multi_quest_event_rule_popup.h"
#include "ui/popup/Popup.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZCommonButton.h"

using namespace rzresource::multi_quest_event_rule_popup;
using rzresource::StringResource;
using Rule = MstCoopAdventureModel::Rule;
namespace common = rzresource::common;

namespace {

// The tables are indexed by the target's number, so their order must not change. Attributes and
// types have no name at 0, while styles do. A type that is neither of the first two falls to the
// styles. The arrays are static, so the returned spans stay valid.
std::span<const StringResource* const> namesOf(Rule::TYPE type) {
    static const StringResource* const attributes[] = {
        nullptr,           &ATTRIBUTE_STRENGTH,    &ATTRIBUTE_TECHNIQUE, &ATTRIBUTE_AGILITY,
        &ATTRIBUTE_SPILIT, &ATTRIBUTE_INTELLIGENCE};
    static const StringResource* const types[] = {nullptr,
                                                  &common::CHARACTER_TYPE_HAND_TO_HAND,
                                                  &common::CHARACTER_TYPE_BLADE_WEAPON,
                                                  &common::CHARACTER_TYPE_BLUNT_WEAPON,
                                                  &common::CHARACTER_TYPE_MISSILE_WEAPON,
                                                  &common::CHARACTER_TYPE_FREEDOM,
                                                  &common::CHARACTER_TYPE_AMBITION,
                                                  &common::CHARACTER_TYPE_POLYMATH,
                                                  &common::CHARACTER_TYPE_STRONG};
    static const StringResource* const styles[] = {&STYLE_NONE,   &STYLE_ATTACKER,  &STYLE_DEFENDER,
                                                   &STYLE_HEALER, &STYLE_SUPPORTER, &STYLE_JAMMER};
    return type == Rule::TYPE_TRADEMARK        ? std::span<const StringResource* const>(attributes)
           : type == Rule::TYPE_CHARACTER_TYPE ? std::span<const StringResource* const>(types)
                                               : std::span<const StringResource* const>(styles);
}

// Joins the names of the targets and puts them into the sentence for their type. Trademark targets
// 1 and 3 give the texts for strength and agility with TEXT_SPACE between them, set into
// TRADMARK_TEXT.
std::string describeTargets(const Rule& rule) {
    const auto names = namesOf(rule.type);
    std::string targets;
    for (const int64_t target : rule.targets) {
        targets += targets.empty() ? "" : TEXT_SPACE.get();
        // A negative target becomes a huge number by this cast, so the one comparison below
        // catches both ends: -1 and 6 each fail against the six attributes and add no name.
        const auto place = static_cast<size_t>(target);
        targets += place < names.size() && names[place] ? names[place]->get() : "";
    }
    const StringResource& whole = rule.type == Rule::TYPE_TRADEMARK        ? TRADMARK_TEXT
                                  : rule.type == Rule::TYPE_CHARACTER_TYPE ? TYPE_TEXT
                                                                           : PIRATESSTYLE_TEXT;
    // Without targets the sentence is dropped whole, so that no frame with a hole in it is shown.
    return targets.empty() ? "" : formatText(whole.get(), targets);
}

// ---- the popup ----

constexpr float kWidth = 262;

// Returns before the title picture when there are no rules, so a heading doesn't stand alone.
void addRules(InfoColumn& column, const char* title, const std::vector<Rule>& rules) {
    if (rules.empty()) {
        return;
    }
    column.addPicture(title);
    for (const Rule& rule : rules) {
        column.addText(CoopRules::describe(rule));
    }
    column.addGap(8);
}

engine::Node* createRules() {
    InfoColumn column(kWidth);
    column.addGap(8);
    // Without a season the page is still built, with just the gap in it, because addPages() needs
    // a node for each tab.
    if (const MstCoopAdventureModel* const season = CoopEvent::getInstance().season()) {
        addRules(column, "fight_together_rule_subtitle_current.png", season->getCurrentRules());
        addRules(column, "fight_together_rule_subtitle_next.png", season->getNextRules());
    }
    return column.build();
}

engine::Node* createFavourites() {
    using Boost = MstEventCharacterBoostModel;
    InfoColumn column(kWidth);
    column.addGap(8);
    const MstCoopAdventureModel* const season = CoopEvent::getInstance().season();
    // Without a season the query runs with id 0 and the page shows whatever is stored under that.
    const int64_t id = season ? season->serverId.value() : 0;
    for (const Boost& boost :
         findRows<Boost>(Boost::EventableType == "CoopAdventure" && Boost::EventableId == id)
             .orderBy(Boost::ServerId)
             .all()) {
        column.addNode(createBoostCard({.description = boost.description,
                                        .characterIds = boost.parseCharactersJson(),
                                        .frame = "fight_together_info_chara_bg"}));
    }
    return column.build();
}

// One of the popup's two pages, of which one is seen.
struct Page {
    engine::Node* sheet = nullptr;  // with the view and its scroll bar
    LTScrollView* view = nullptr;
    engine::Node* lit = nullptr;  // on its tab
};
using Pages = std::array<Page, 2>;

// Sets all pages at once, so exactly one is seen whatever was shown before. Each page must have
// its sheet, view and lit picture by now, as none is tested for null.
void turnTo(const Pages& pages, size_t shown) {
    for (size_t i = 0; i < pages.size(); ++i) {
        pages[i].sheet->setVisible(i == shown);
        pages[i].lit->setVisible(i == shown);
        // Both views lie in the same place, so touch has to follow sight; otherwise a drag could
        // move the page that isn't seen.
        pages[i].view->setTouchEnabled(i == shown);
    }
}

// Called by the popup as one of its rows, so it adds its own children and must also report the
// height it takes. The lit pictures are made together with the tabs, which is why the first
// turnTo() stands at the very end.
void addPages(RZPopupWindow& popup) {
    using namespace rzlayout::multi_quest_event_rule_popup;
    constexpr float kHeight = 250;
    constexpr engine::Size kGround{274, 270};
    engine::Node* const ground = engine::ColorLayer::create({0, 0, 0, 255}, kGround);
    // Centred across the popup and lowered by (270 - 250) / 2 = 10, half of what the ground is
    // taller than a page.
    ground->setPosition({(popup.getContentSize().width - kGround.width) / 2,
                         static_cast<float>(popup.getHeight()) - (kGround.height - kHeight) / 2});
    // Added before the sheets so that it is drawn behind them.
    popup.addChild(ground);
    // Shared because the tabs' callbacks run long after this function has returned, and because
    // they must see the lit pictures that are filled in after the callbacks are made.
    const auto pages = std::make_shared<Pages>();
    const std::array bodies{createRules(), createFavourites()};
    for (size_t i = 0; i < bodies.size(); ++i) {
        // Short pages keep to the upper edge, too.
        LTScrollView* const view = popup.buildScrollView(bodies[i], kHeight);
        // A view of height 180 is raised by 250 - 180 = 70; one of the full 250 stays where it is.
        view->setPositionY(view->getPosition().y + kHeight - view->getContentSize().height);
        engine::Node* const sheet = engine::Node::create();
        sheet->setContentSize(popup.getContentSize());
        sheet->addChild(view);
        UtilityForList::addVerticalScrollBar(sheet, view);
        popup.addChild(sheet);
        (*pages)[i] = {.sheet = sheet, .view = view};
    }
    // Added once for both pages, since they lie on top of each other: 250 + 8 = 258.
    popup.addHeight(static_cast<int>(kHeight) + 8);
    const auto createTab = [pages](size_t page, const rzlayout::Layout& on,
                                   const rzlayout::Layout& off) {
        RZCommonButton* const tab = RZPopupWindow::createButton(
            RZPopupWindow::ButtonInfo{.imageFile = off.getFilename()}, [pages, page] {
                // A tap on the tab already open does nothing, not even a sound.
                if (!(*pages)[page].lit->isVisible()) {
                    SoundManager::playTapSE();
                    turnTo(*pages, page);
                }
            });
        (*pages)[page].lit = UtilityForLayout::safeCreateForCCSprite(on.getFilename());
        // The lit picture covers the button's own unlit one, so switching a tab means just showing
        // or hiding this child.
        UtilityForKorvel::addChildAt(tab, (*pages)[page].lit,
                                     UtilityForKorvel::getNodeCenter(tab->getContentSize()));
        return tab;
    };
    popup.addTwoButtons(
        {createTab(0, RULE_BTN_ON, RULE_BTN_OFF), createTab(1, BOOST_BTN_ON, BOOST_BTN_OFF)});
    turnTo(*pages, 0);
}

// ---- in the editor ----

void addRuleLine(CrewEditor& editor) {
    using namespace rzlayout::multi_quest_event_deck_edit_scene;
    // Current rules are strung into one line, each followed by a space. Without a season it stays
    // empty, and the frame and the button appear all the same.
    std::string rules;
    if (const MstCoopAdventureModel* const season = CoopEvent::getInstance().season()) {
        for (const Rule& rule : season->getCurrentRules()) {
            rules += CoopRules::describe(rule) + " ";
        }
    }
    engine::Node* const screen = editor.getBaseLayer();
    UtilityForKorvel::addChildAt(screen,
                                 UtilityForLayout::safeCreateForCCSprite(RULE_FRAME.getFilename()),
                                 RULE_FRAME.getPoint(), {0, 0.5f});
    // The callback holds the editor by reference; the button sits on that editor's own layer.
    CoopParts::addButton(screen, RULE_DETAIL_BUTTON.getFilename(), RULE_DETAIL_BUTTON.getPoint(),
                         {0.5f, 0.5f}, [&editor] {
                             if (!editor.isBusy()) {
                                 CoopRules::show(editor);
                             }
                         });
    RZSlideText* const line = RZSlideText::create(rules, RULE_SLIDE_TEXT);
    line->startInnerScheduler();
    screen->addChild(line, 1);
}

}  // namespace

// Builds the line from left to right: targets, then attack, stamina and skill interval, then the
// lottery rate. With an attack of "2", no stamina and a skill interval of "1", the targets are
// followed by the attack text with 2, EFFECT_SPACE, and the interval text with 1.
std::string CoopRules::describe(const Rule& rule) {
    std::string line = describeTargets(rule);
    bool hasEffect = false;
    // An empty effect is skipped and leaves hasEffect alone, so the separator stands between two
    // effects but not between the targets and the first one.
    const auto add = [&](const StringResource& text, const std::string& effect) {
        if (!effect.empty()) {
            line +=
                (hasEffect ? EFFECT_SPACE.get() : std::string()) + formatText(text.get(), effect);
            hasEffect = true;
        }
    };
    add(ATTACK_TEXT, rule.attack);
    add(STAMINA_TEXT, rule.stamina);
    add(SKILLINTERVAL_TEXT, rule.skillInterval);
    // The rate is tested for being there, but its value isn't part of the text.
    return line + (rule.lotteryRate.empty() ? "" : LOTTER_RATE_TEXT.get());
}

void CoopRules::show(RZNormalScene& screen) {
    // The sound is played here, so callers shouldn't play one of their own; the editor's button
    // doesn't.
    SoundManager::playTapSE();
    screen.popups().show({.title = RULE_POPUP_TITLE,
                          .isTitleOnBand = true,
                          .rows = {8, addPages, 8},
                          .width = 300,
                          .buttons = {Popup::close()}});
}

// Built at the first call and shared from then on, so the reference can be kept.
const CrewKind& CoopRules::crewKind() {
    static const CrewKind kind = [] {
        // A copy is changed, which leaves the kind held by QuestCrews as it was for its other
        // users.
        CrewKind own = QuestCrews::kind(DECK_TYPE_MULTI_QUEST_EVENT);
        own.addButtons = addRuleLine;
        own.titleRaise = 48;
        return own;
    }();
    return kind;
}
