/*
 * Tells of the arena's current and next season under two tabs. The scene requests the entries
 * once, picks a tab and then goes through choose(), which redraws the tabs and loads the reward
 * character before showSeason() builds the page. A tap on the other tab takes the same path again
 * without a new request. m_entries and m_chosen are the state that these steps share: m_chosen is
 * 1 only when there are two entries. Rules and stage effects don't come with the entries but are
 * read from the master tables by season.
 */
#include "scenes/news/ArenaNewsScene.h"

#include <algorithm>

#include "data/arena/ArenaSeason.h"
#include "data/user/Login.h"
#include "db/models/Rows.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"
#include "framework/ui/list/WNListView.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_top.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_top.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/WaysOut.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using namespace rzlayout::zurovez_eraro_top;
using namespace rzresource::zurovez_eraro_top;
using Stage = MstZurovezEraroStageModel;

namespace {

constexpr engine::Size kList{243, 326};
constexpr engine::Point kListPlace{38.5f, 13};
constexpr size_t kTabs = 2;

// Text that can't be parsed gives an empty description instead of an error.
std::string describe(const std::string& json) {
    const JsonTree tree(json);
    return tree ? ServerObject(tree).text("description") : std::string();
}

// A season that isn't found leaves the id at 0 and the texts empty.
struct Rules {
    int64_t rewardCharacterId = 0;
    std::string winCondition;
    std::string stages[4];  // the last one is the final's
};

// The stage texts are filled only if the season has exactly five rows. In order of their start,
// rows 1 to 3 go to the first three places, row 4 is passed over and row 5, the final, takes the
// last place and supplies the win condition. With four or six rows all these texts stay empty, but
// the reward character is still set.
Rules readRules(int64_t seasonId) {
    constexpr size_t kStages = 5;
    Rules rules;
    const auto season =
        findRows<MstZurovezEraroModel>(MstZurovezEraroModel::ServerId == seasonId).first();
    rules.rewardCharacterId = season ? season->topScreenDisplayCharacterId.value() : 0;
    const auto stages =
        findRows<Stage>(Stage::ZurovezEraroId == seasonId).orderBy(Stage::StartAt).all();
    if (stages.size() == kStages) {
        for (size_t i = 0; i < 3; ++i) {
            rules.stages[i] = describe(stages[i].effectsJson);
        }
        rules.stages[3] = describe(stages.back().effectsJson);
        rules.winCondition = describe(stages.back().ruleJson);
    }
    return rules;
}

// The name of a stage, on its plate.
engine::Sprite* createHeading(const std::string& name) {
    constexpr float kMargin = 10;
    constexpr int kHeight = 16;
    engine::Sprite* const plate =
        UtilityForLayout::safeCreateForCCSprite(ZUROVEZERARO_NEWS_MIDASHI.getFilename());
    const engine::Size& size = plate->getContentSize();
    RZSlideText* const text =
        RZSlideText::create(name, {.width = static_cast<int>(size.width - 2 * kMargin),
                                   .height = kHeight,
                                   .pattern = FontCodes::FONT_PATTERN_12});
    // Anchored at half its height and placed at half the plate's, the text sits in the vertical
    // middle.
    text->setAnchorPoint({0, 0.5f});
    text->setPosition({kMargin, size.height / 2});
    text->startInnerScheduler();
    plate->addChild(text);
    return plate;
}

RZTextArea* createCentred(const std::string& text, FontCodes::FONT_PATTERN pattern) {
    return RZTextArea::createTextAreaAutoResizeHeight(
        text, kList.width,
        {.pattern = pattern,
         .alignment = FontCodes::FONT_ALIGNMENT_CENTER,
         .breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()});
}

}  // namespace

ArenaNewsScene::ArenaNewsScene(const ArenaNews& news)
    : m_news(news), m_cards(*this, {.textWidth = 227, .ground = {}}) {}

void ArenaNewsScene::initAppearance() {
    const engine::Rect frameArea{15, 5, 290, 342};
    const std::string background = ArenaSeason::getInstance().getBackground();
    // The season's own background is used only if its file exists; otherwise the default one is
    // set.
    UtilityForFile::isExistFile(background) ? setBackground(background) : setBackground();
    getBaseLayer()->addChild(UtilityForLayout::createSpriteFromRZLayout(ZUROVEZERARO_NEWS_BG));
    engine::NineSlice* frame = engine::NineSlice::create("ZurovezEraro_news_box1.png");
    frame->setContentSize(frameArea.size());
    frame->setPosition(frameArea.center());
    getBaseLayer()->addChild(frame);
    setSceneTitleWithBackButton(INFORMATION_TEXT_ZUROVEZ_ERARO_STR);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setVisible(false);
    addWays();
    const auto request = [this](RZHttpAgent& agent, auto done) {
        requestNoticeEntries("/zurovez_eraro_informations", "zurovez_eraro_informations",
                             m_pictures, agent, std::move(done));
    };
    // Without an answer there is nothing to tell, as between two matches.
    askServer(this, request, [this](ASYNC_RESULT, std::vector<NoticeEntry> entries) {
        // The back key is switched on here, once the request has ended, whether or not it brought
        // entries.
        m_isBackKeyEnabled = true;
        m_entries = std::move(entries);
        // With seasons 7 and 8 listed and 7 open, a wish for 8 picks the second tab. A wish for 9
        // finds nothing, so the search gives the end, which is one past the second entry, and the
        // first tab is picked. If 7 isn't open, the second tab is taken regardless of the wish.
        // The size is tested first because std::next() needs an entry to step over.
        const auto asked = std::ranges::find(m_entries, m_news.seasonId, &NoticeEntry::seasonId);
        const bool isNext =
            m_entries.size() == kTabs && (!isNowOpen() || asked == std::next(m_entries.begin()));
        choose(isNext ? 1 : 0);
    });
}

void ArenaNewsScene::addWays() {
    const auto add = [this](const rzlayout::Layout& layout, const std::function<void()>& go) {
        // The callback keeps its own copy of go, since the parameter refers to a temporary that
        // ends with the call of add.
        addLayerAboveSceneTitle(UtilityForLayout::createCCMenuFromRZLayout(
            layout,
            [go] {
                SoundManager::playTapSE();
                go();
            },
            kNoTag, TouchPriority::TITLE));
    };
    if (m_news.leadsToArena) {
        add(ZUROVEZERARO_NEWS_BTN_FES, [this] { WaysOut::leave(*this, WayOut::Arena); });
    }
    if (m_news.leadsToRanking) {
        add(ZUROVEZERARO_NEWS_BTN_RANKING, [this] {
            // The ranking is pushed on top, so this scene remains beneath it. If no scene can be
            // created, the tap has no further effect.
            if (RZSceneBase* ranking = WaysOut::create(WayOut::ArenaLastRanking, *this)) {
                pushScene(ranking);
            }
        });
    }
}

// Whether the first entry's season is on; between two seasons only the next one is told of.
bool ArenaNewsScene::isNowOpen() const {
    // The test for emptiness has to come first, because front() needs an entry.
    return !m_entries.empty() && !Stage::confirmDataNonHoldingPeriodBetweenSeasons(
                                     m_entries.front().seasonId, Login::getServerTime());
}

// The index is stored first, as both following steps read it. The tabs change at once, while the
// page below is replaced only when showSeason() is called after loading. An index of 1 requires
// two entries.
void ArenaNewsScene::choose(size_t index) {
    m_chosen = index;
    addTabs();
    loadCharacters();
}

void ArenaNewsScene::loadCharacters() {
    std::vector<int64_t> ids;
    // Without entries the list of ids stays empty, but loading still runs, since it is what leads
    // to showSeason() and its message.
    if (!m_entries.empty()) {
        ids.push_back(readRules(m_entries[m_chosen].seasonId).rewardCharacterId);
    }
    loadResources(this, m_characters, RESOURCE_CHARACTERS, ids,
                  {this, &ArenaNewsScene::showSeason});
}

// ---- the tabs -----------------------------------------------------------------------------------

engine::Node* ArenaNewsScene::createTab(const rzlayout::Layout& look, bool isChosen, size_t index) {
    // Base, button and selection mark all take the centre of look, so that they lie on one
    // another.
    engine::Node* tab = engine::Node::create();
    const auto add = [&](const rzlayout::Layout& layout) {
        engine::Sprite* part = UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
        part->setPosition(look.getCenterPoint());
        tab->addChild(part);
    };
    add(ZUROVEZERARO_NEWS_TAB_BASE);
    const auto press = [this, index] {
        // A tap on the tab already shown does nothing, and neither does one while the scene is
        // busy, so a second load can't start during the first.
        if (index != m_chosen && !isBusy()) {
            SoundManager::playTapSE();
            choose(index);
        }
    };
    RZMenu* menu =
        UtilityForLayout::createCCMenuFromRZLayout(look, press, kNoTag, TouchPriority::LIST);
    // The first tab needs an open season, the second needs both entries. This keeps choose() from
    // getting an index beyond the list.
    menu->setEnabled(index == 0 ? isNowOpen() : m_entries.size() == kTabs);
    tab->addChild(menu);
    if (isChosen) {
        add(ZUROVEZERARO_NEWS_TAB_SELECT);
    }
    return tab;
}

// The tabs are built anew at each choice, because their looks depend on m_chosen and on the
// server's time.
void ArenaNewsScene::addTabs() {
    if (m_tabs) {
        m_tabs->removeFromParent();
    }
    m_tabs = engine::Node::create();
    const bool isNext = m_chosen == 1;
    const rzlayout::Layout& now = !isNowOpen() ? ZUROVEZERARO_NEWS_TAB_SESSION_DIACTIVE
                                  : isNext     ? ZUROVEZERARO_NEWS_TAB_SESSION_OFF
                                               : ZUROVEZERARO_NEWS_TAB_SESSION_ON;
    const rzlayout::Layout& next = m_entries.size() != kTabs ? ZUROVEZERARO_NEWS_TAB_NEXT_DIACTIVE
                                   : isNext                  ? ZUROVEZERARO_NEWS_TAB_NEXT_ON
                                                             : ZUROVEZERARO_NEWS_TAB_NEXT_OFF;
    // Between two seasons with a single entry, index 0 is chosen though its season isn't open.
    // Then neither tab is marked, and both have their inactive look.
    m_tabs->addChild(createTab(now, !isNext && isNowOpen(), 0));
    m_tabs->addChild(createTab(next, isNext, 1));
    getBaseLayer()->addChild(m_tabs, 1);
}

// ---- the season ---------------------------------------------------------------------------------

void ArenaNewsScene::showSeason() {
    // The previous page is removed as a whole, together with its list and scroll bar.
    if (m_season) {
        m_season->removeFromParent();
    }
    m_season = engine::Node::create();
    getBaseLayer()->addChild(m_season);
    if (m_entries.empty()) {
        RZTextArea* text =
            createCentred(INFORMATION_TEXT_NO_RIVAL_MATCH, FontCodes::FONT_PATTERN_16);
        text->setPosition({160, 170});
        m_season->addChild(text);
        return;
    }
    constexpr float kMargin = 8;
    const NoticeEntry& entry = m_entries[m_chosen];
    // The entry itself decides on the headings, not the tab: a coming season that stands alone at
    // index 0 still gets those for the next one.
    const bool isNext = !entry.isSeasonActive;
    const Rules rules = readRules(entry.seasonId);
    auto* list = lussetApp::ui::WNListView::createVertical(kList);
    list->setPosition(kListPlace);
    list->setSpaces({.row = 6});
    list->setTouchPriority(TouchPriority::LIST);
    const NewsGround box{"ZurovezEraro_news_box2.png", {5, 5, 20, 20}};
    const auto add = [&](InfoColumn& column) { list->addItem(putOn(column.build(), box)); };

    InfoColumn head(kList.width);
    // If the picture can't be created, the logo is left out and the column begins with the period.
    if (engine::Sprite* logo = engine::Sprite::create(entry.image)) {
        head.addNode(logo);
    }
    head.addNode(RZLabelTTF::createNormalFont(entry.period, FontCodes::FONT_PATTERN_12));
    m_cards.addCharacter(head, {.characterId = rules.rewardCharacterId,
                                .ribbon = ZUROVEZERARO_NEWS_REWARD_CHARACTER_TITLE.getFilename(),
                                .hasIcon = true,
                                .width = kList.width,
                                .pageWidth = kList.width,
                                .ground = box});
    // The head goes into the list directly, without the box that add puts behind the other
    // columns.
    list->addItem(head.build());
    if (!entry.description.empty()) {
        InfoColumn description(kList.width);
        description.addGap(kMargin);
        m_cards.addText(description, entry.description);
        add(description);
    }

    // The size before adding is the index that the rules will get: 1 after the head alone, 2 if a
    // description comes between.
    const auto rulesAt = static_cast<unsigned>(list->getItems().size());
    InfoColumn ruleColumn(kList.width);
    ruleColumn.addPicture((isNext ? ZUROVEZERARO_NEWS_WIN_CONDITION_TITLE_NEXT
                                  : ZUROVEZERARO_NEWS_WIN_CONDITION_TITLE_NOW)
                              .getFilename());
    if (!rules.winCondition.empty()) {
        ruleColumn.addNode(createCentred(
            rules.winCondition,
            rzlayout::steering_information::INFORMATION_DESCRIPTION.getFontPattern()));
    }
    ruleColumn.addPicture(ZUROVEZERARO_NEWS_LINE.getFilename());
    ruleColumn.addPicture((isNext ? ZUROVEZERARO_NEWS_SPECIAL_RULE_TITLE_NEXT
                                  : ZUROVEZERARO_NEWS_SPECIAL_RULE_TITLE_NOW)
                              .getFilename());
    // The four headings match the four places of Rules::stages by index. They appear even when the
    // stage texts are empty.
    const rzresource::StringResource* const kHeadings[] = {
        &INFORMATION_TEXT_STAGE_1, &INFORMATION_TEXT_STAGE_2, &INFORMATION_TEXT_STAGE_3,
        &INFORMATION_TEXT_STAGE_4};
    for (size_t i = 0; i < std::size(kHeadings); ++i) {
        ruleColumn.addNode(createHeading(*kHeadings[i]));
        m_cards.addText(ruleColumn, rules.stages[i]);
    }
    add(ruleColumn);

    // The title belongs to the boosts that follow, so it is dropped when there are none.
    if (!entry.boosts.empty()) {
        InfoColumn title(kList.width);
        title.addPicture((isNext ? ZUROVEZERARO_NEWS_BOOST_CHARACTERS_TITLE_NEXT
                                 : ZUROVEZERARO_NEWS_BOOST_CHARACTERS_TITLE_NOW)
                             .getFilename(),
                         0);
        list->addItem(title.build());
    }
    for (const NoticeEntry::Boost& boost : entry.boosts) {
        InfoColumn column(kList.width);
        column.addGap(kMargin);
        m_cards.addBoost(column, boost, formatText(INFORMATION_TEXT_COST_MESSAGE.get(), boost.cost),
                         {"ZurovezEraro_news_box3.png", {5, 5, 212, 15}, {8, 12}});
        add(column);
    }
    m_season->addChild(list);
    constexpr float kWithinFrame = 19;
    UtilityForList::addVerticalScrollBar(m_season, list, engine::Node::kNoTag, kWithinFrame);
    // The flag is cleared as it is read: the list jumps to the rules for the first season shown,
    // and after a change of tab it starts at the top.
    if (std::exchange(m_news.isAtRules, false)) {
        list->showItem(rulesAt, false);
    }
}

void ArenaNewsScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The scene is popped and not replaced, so the one beneath it on the stack comes back.
    popScene();
}
