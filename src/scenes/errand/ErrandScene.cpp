/*
 * Shows the errands under five tabs, either as the whole list of a tab or as one group opened from
 * it. The tab and the group id are the whole state of the view: a tap changes them and calls
 * rebuild(), which throws the list and the tabs away and makes them again from ErrandBook. The
 * fixed parts are built first, then openFirst() picks the starting view from the lesson, the
 * entrance and the player's rank. Taps on a finished panel go to the server and lead back to
 * rebuild() once the gifts are shown.
 */
#include "scenes/errand/ErrandScene.h"

#include <algorithm>

#include "data/errand/ErrandLesson.h"
#include "data/errand/PanelGifts.h"
#include "data/news/AppInformationDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/RZAppConfig.h"
#include "db/models/user/ShownFlags.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/ui/list/WNListView.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/tobble_errand.h"
#include "text/tutorial.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/errand/ErrandDetailWindow.h"
#include "ui/layout/tobble_errand.h"
#include "ui/layout/tutorial.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZTouchStopLayer.h"

using engine::Node;
using engine::Point;
using ErrandLists::Tab;
using Group = MstErrandGroupModel;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

const engine::Rect kListArea{15, 57, 290, 300};

struct TabLook {
    Tab tab;
    // Both are null for a tab whose picture depends on the player's grade; pictureOf() then makes
    // up the file name.
    const char* open;  // pictures
    const char* closed;
    Point place;
    // Serves to find the corner where the news mark goes.
    engine::Size size;
};

constexpr engine::Size kNarrow{91, 23};
constexpr engine::Size kWide{136, 23};
const TabLook kTabs[] = {
    {Tab::Grade, nullptr, nullptr, {14, 391}, kNarrow},
    {Tab::Daily,
     "tobbleman_button_daily_01.png",
     "tobbleman_button_daily_00.png",
     {110, 391},
     kNarrow},
    {Tab::Special,
     "tobbleman_button_special_01.png",
     "tobbleman_button_special_00.png",
     {206, 391},
     kNarrow},
    {Tab::Panel,
     "tobbleman_button_panel_01.png",
     "tobbleman_button_panel_00.png",
     {15, 361},
     kWide},
    {Tab::Premium,
     "tobbleman_button_premium_01.png",
     "tobbleman_button_premium_000.png",
     {160, 361},
     kWide},
};

std::string pictureOf(const TabLook& look, bool isOpen) {
    if (look.open) {
        return isOpen ? look.open : look.closed;
    }
    // A grade other than these three falls to "rookie". With the middle grade the open tab takes
    // "tobbleman_button_middle_01.png" and the closed one the same name with "_00.png".
    const ERRAND_GRADE grade = ErrandBook::getInstance().getGrade();
    const std::string name = grade == ERRAND_GRADE_MIDDLE      ? "middle"
                             : grade == ERRAND_GRADE_MASTER    ? "master"
                             : grade == ERRAND_GRADE_CHALLENGE ? "challenge"
                                                               : "rookie";
    return "tobbleman_button_" + name + (isOpen ? "_01.png" : "_00.png");
}

// Events have errands of their own among the special ones.
const ErrandGroup* findEventGroup(ErrandEntrance entrance) {
    const auto& groups = ErrandBook::getInstance().getGroups(Group::TYPE_SPECIAL);
    const auto found = std::ranges::find_if(groups, [entrance](const ErrandGroup& group) {
        // Reads the first errand without a check, so a special group must hold at least one. That
        // errand's target stands for the whole group.
        const int target = group.errands.front().targetType;
        // The coop event is known by the group's category, the other events by the target type. An
        // entrance that is none of these matches nothing and gives null.
        return entrance == ErrandEntrance::CoopEvent
                   ? group.category == ErrandGroup::CATEGORY_COOP_EVENT
                   : (entrance == ErrandEntrance::Trail && target == 12) ||
                         (entrance == ErrandEntrance::ArenaEvent && target == 17) ||
                         (entrance == ErrandEntrance::RunGame && target == 18);
    });
    return found == groups.end() ? nullptr : &*found;
}

// Tabs other than the panels search the special groups. An id that isn't there gives null, which
// rebuild() takes as the whole list and a tap ignores. The scene keeps the id and not this
// pointer, and looks the group up anew at each rebuild.
const ErrandGroup* findGroup(Tab tab, int64_t id) {
    const char* type = tab == Tab::Panel ? Group::TYPE_PANEL : Group::TYPE_SPECIAL;
    const auto& groups = ErrandBook::getInstance().getGroups(type);
    const auto found = std::ranges::find(groups, id, &ErrandGroup::id);
    return found == groups.end() ? nullptr : &*found;
}

}  // namespace

void ErrandScene::initAppearance() {
    setDimBackground();
    engine::Layer& base = *getBaseLayer();
    const auto add = [&base](Node* part, const Point& place) {
        part->setPosition(place);
        base.addChild(part);
    };
    const Point middle = UtilityForKorvel::getGameWindowCenter();
    add(safeCreateForCCSprite("tobbleman_bg.png"), middle);
    engine::ColorLayer* frame = engine::ColorLayer::create({0, 0, 0, 255});
    frame->setContentSize({290, 66});
    add(frame, {15, 357});
    add(safeCreateForCCSprite("tobbleman_title.png"), {middle.x, 450});

    RZCommonButton* ok = RZCommonButton::createSmallButton(rzresource::common::OK_STR.get());
    ok->setCallback([this] { leave(); });
    ok->setPosition({160, 28.5f});
    auto* back = RZMenuItemSprite::createWithFileName("tobbleman_btn_back.png");
    back->enableTapAnimation();
    back->setCallback([this] { goBack(); });
    back->setAnchorPoint({});
    back->setPosition({0, 5});
    engine::Sprite* const plate =
        UtilityForLayout::safeCreateForCCSprite("tobbleman_btn_back_bg.png");
    // Both anchors are at the corner and the plate has a negative order, so it lies behind the
    // arrow picture and moves with the button.
    plate->setAnchorPoint({});
    back->addChild(plate, -1);
    m_backButton = back;
    RZMenu* menu = RZMenu::create({ok, back});
    menu->setTouchPriority(TouchPriority::LIST);
    add(menu, {});
    // Must come after m_backButton is set, because rebuild() shows or hides that button.
    openFirst();
    m_isBackKeyEnabled = true;
}

// Needs the list and the tabs in place, so rebuild() has to run before it. The third step lifts
// the first tab and the fourth the first errand; both are given as functions that look the node up
// when called.
void ErrandScene::explain() {
    using namespace rzresource::tutorial;
    constexpr int kDarkness = 102;
    constexpr float kTextHeight = 80;
    const auto say = [](const rzresource::TutorialPopupResource& record) {
        LessonWords words(record, rzlayout::tutorial::TOBBLE_ERRAND_TUTORIAL_DESCRIPTION);
        words.size.height = kTextHeight;
        return words;
    };
    // The first child of m_tabs is the menu and its first child the first entry of kTabs. This
    // holds because addTabs() adds the menu before the news marks.
    const auto firstTab = [this] { return m_tabs->getChildren().front()->getChildren().front(); };
    const auto firstErrand = [this]() -> Node* {
        for (const auto& row : m_rows->getItems()) {
            const auto& parts = row->getNode()->getChildren();
            // A row counts as an errand when its first child is a menu; other rows, such as plain
            // pictures or empty ones, are passed over. With no such row the result is null.
            if (!parts.empty() && dynamic_cast<RZMenu*>(parts.front().get())) {
                return row->getNode();
            }
        }
        return nullptr;
    };
    const auto step = [&](const rzresource::TutorialPopupResource& record) {
        return LessonStep{.words = {say(record)}, .darkness = kDarkness};
    };
    std::vector<LessonStep> steps{
        step(TOBBLE_ERRAND_TUTORIAL_POPUP_MESSAGE_1), step(TOBBLE_ERRAND_TUTORIAL_POPUP_MESSAGE_2),
        step(TOBBLE_ERRAND_TUTORIAL_POPUP_MESSAGE_3), step(TOBBLE_ERRAND_TUTORIAL_POPUP_MESSAGE_4)};
    steps[2].lifted = {firstTab};
    steps[2].arrow = LessonArrow({64, 421}, 90, 0);
    steps[3].lifted = {firstErrand};
    steps[3].arrow = LessonArrow({160, 135}, 90, 0);
    // The flag and the pending popup are settled in this callback, not when the lesson is opened.
    const auto done = [] {
        ShownFlags::updateAlreadyShowedTobbleErrandTutorialFlag(true);
        AppInformationDataManager::getInstance().errandPopupPending = false;
    };
    Lesson::show(*this, std::move(steps), done, Lesson::BackKey::Taps);
}

// The cases are tried in order: a due lesson beats the entrance, and the entrance beats the choice
// by rank. The lesson runs on the grade tab, which m_tab holds from the start.
void ErrandScene::openFirst() {
    if (isErrandLessonDue()) {
        rebuild();
        explain();
        return;
    }
    if (m_entrance != ErrandEntrance::Anywhere) {
        m_tab = Tab::Special;
        const ErrandGroup* group = findEventGroup(m_entrance);
        const int64_t groupId = group ? group->id : 0;
        // These two entrances open their group at once. The others stay on the whole special list,
        // moved to the group's banner. If the event has no group the id is 0, and the whole list
        // is shown.
        const bool opensGroup =
            m_entrance == ErrandEntrance::CoopEvent || m_entrance == ErrandEntrance::RunGame;
        m_groupId = opensGroup ? groupId : 0;
        rebuild();
        if (!opensGroup) {
            showBanner(groupId);
        }
        return;
    }
    const UserDataManager& user = UserDataManager::getInstance();
    // Beginners and players below the configured rank start on the grade tab. With a limit of 10,
    // rank 9 gives Grade and rank 10 gives Daily.
    const bool knowsAll =
        !user.isBeginner() &&
        user.createUserData().getRank() >= RZAppConfig::getInstance().userRankForSpecialErrand;
    m_tab = knowsAll ? Tab::Daily : Tab::Grade;
    rebuild();
    // Reached only without a lesson and without an event entrance, so the balloon never lies over
    // either.
    if (m_isForced) {
        sayWhy(!knowsAll);
    }
}

// Finds the row whose node carries the group id as its tag and turns its place in the list into an
// index for showItem(). If no row has the tag, the list stays where it is.
void ErrandScene::showBanner(int64_t groupId) {
    const auto& rows = m_rows->getItems();
    const auto found = std::ranges::find_if(
        rows, [groupId](const auto& row) { return row->getNode()->getTag() == groupId; });
    if (found != rows.end()) {
        m_rows->showItem(static_cast<unsigned>(found - rows.begin()), false);
    }
}

void ErrandScene::show(Tab tab) {
    SoundManager::playTapSE();
    m_tab = tab;
    // Without this the old group's id would be looked up among the groups of the new tab.
    m_groupId = 0;
    rebuild();
}

void ErrandScene::showGroup(const ErrandGroup& group) {
    SoundManager::playTapSE();
    m_groupId = group.id;
    rebuild();
}

// The one place where m_tab and m_groupId become nodes; whoever changes them must call this
// afterwards. The old list goes with its container, so m_rows and anything taken from it are valid
// only until the next call.
void ErrandScene::rebuild() {
    if (m_list) {
        m_list->removeFromParent();
    }
    auto* list = lussetApp::ui::WNListView::createVertical(kListArea.size());
    list->setPosition(kListArea.origin());
    list->setSpaces({.row = 5, .top = 2, .left = 3, .bottom = 2});
    list->setTouchPriority(TouchPriority::LIST);
    const ErrandLists::Taps taps{
        .priority = TouchPriority::LIST,
        .errand = [this](const Errand& errand) { ErrandDetailWindow::show(*this, errand); },
        .group =
            [this](int64_t id) {
                // The group is looked up when tapped, in the tab open at that time, and a group
                // that has gone is skipped.
                if (const ErrandGroup* group = findGroup(m_tab, id)) {
                    showGroup(*group);
                }
            },
        .wholePanel = [this](const Errand& end) { receive(end); }};
    const ErrandGroup* group = m_groupId == 0 ? nullptr : findGroup(m_tab, m_groupId);
    // The same taps serve both forms; only the source of the rows differs.
    group ? ErrandLists::fill(*list, *group, taps) : ErrandLists::fill(*list, m_tab, taps);
    m_list = engine::ColorLayer::create({0, 0, 0, 255});
    m_list->setContentSize({kListArea.width, kListArea.height});
    m_list->setPosition(kListArea.origin());
    // The container already stands at the list area's origin, so the list lies at zero inside it.
    list->setPosition({});
    m_list->addChild(list);
    m_rows = list;
    getBaseLayer()->addChild(m_list);
    UtilityForList::addVerticalScrollBar(m_list, list->getScrollView(), Node::kNoTag,
                                         {.rightInset = 2});
    // Follows the group that was found, not the id, so the button is hidden whenever the whole
    // list is shown.
    m_backButton->setVisible(group != nullptr);
    // Comes after the filling, because filling counts as having seen the list and hasNews() should
    // be asked with that already noted.
    addTabs();
}

void ErrandScene::addTabs() {
    if (m_tabs) {
        m_tabs->removeFromParent();
    }
    m_tabs = Node::create();
    std::vector<engine::MenuItem*> items;
    for (const TabLook& look : kTabs) {
        auto* item = RZMenuItemSprite::createWithFileName(pictureOf(look, look.tab == m_tab));
        item->setAnchorPoint({});
        item->setPosition(look.place);
        item->enableTapAnimation();
        item->setCallback([this, tab = look.tab] {
            // A tap on the open tab does nothing in the whole list, but inside a group it leads
            // back to the whole list.
            if (tab != m_tab || m_groupId != 0) {
                show(tab);
            }
        });
        items.push_back(item);
    }
    RZMenu* menu = RZMenu::create(items);
    menu->setPosition({});
    menu->setTouchPriority(TouchPriority::LIST);
    m_tabs->addChild(menu);
    for (const TabLook& look : kTabs) {
        if (ErrandLists::hasNews(look.tab)) {
            Node* mark =
                safeCreateForCCSprite(rzlayout::tobble_errand::TOBBLE_ERRAND_NEW.getFilename());
            // The upper right corner of the tab: for Daily, {110, 391} plus {91, 23} gives {201,
            // 414}. The marks are added after the menu and so are drawn over the buttons.
            mark->setPosition(look.place + Point{look.size.width, look.size.height});
            m_tabs->addChild(mark);
        }
    }
    getBaseLayer()->addChild(m_tabs);
}

void ErrandScene::receive(const Errand& panelEnd) {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    askServer(
        this,
        [id = panelEnd.id](RZHttpAgent& agent, auto done) {
            receivePanelGifts(id, agent, std::move(done));
        },
        [this](ASYNC_RESULT, const std::vector<QuestResult::Bonus>& gifts) {
            // The rebuild is handed to the gifts layer as its callback, so the panel list is
            // renewed after the gifts and not beneath them.
            GiftsLayer::show(*this, gifts, [this] { rebuild(); });
        });
}

// Tells for a moment that new errands have come; the balloon goes by itself.
void ErrandScene::sayWhy(bool areRookies) {
    using namespace rzresource::tobble_errand;
    using namespace rzlayout::tobble_errand;
    constexpr float kSeconds = 2;
    constexpr Point kText{0, 10};
    const Point middle = UtilityForKorvel::getGameWindowCenter();
    RZTouchStopLayer* const layer = RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP);
    RZSSPlayer* const balloon =
        UtilityForLayout::safeCreateForSSPlayer(TOBBLE_ERRAND_FORCE_POPUP.getFilename());
    balloon->setLoop(1);  // it comes in once, and stays
    balloon->setPosition(middle + TOBBLE_ERRAND_FORCE_POPUP.getPoint());
    layer->addChild(balloon);
    RZTextArea* const text = RZTextArea::createTextArea(
        areRookies ? TOBBLE_ERRAND_FORCE_POPUP_ROOKIE_TEXT : TOBBLE_ERRAND_FORCE_POPUP_NORMAL_TEXT,
        TOBBLE_ERRAND_FORCE_POPUP_TEXT);
    text->setAnchorPoint({0.5f, 0.5f});
    text->setPosition(middle + kText);
    layer->addChild(text, 1);
    // If the animation has this tag, the text stays hidden until the balloon reaches it. A frame
    // of -1 means there is no such tag; the text is then visible from the start instead of waiting
    // for a call that wouldn't come.
    if (balloon->getFrameNoOfTag("show_message") != -1) {
        text->setVisible(false);
        balloon->setCallbackWithTag("show_message", [text](Node*) { text->setVisible(true); });
    }
    // Taking the layer away removes the balloon and the text with it, since both are its children.
    after(layer, kSeconds, [layer] { layer->removeFromParent(); });
    popups().add(layer);
}

// Goes up one level: from a group to the whole list of the same tab, and from there out of the
// scene. The button is hidden in the whole list, so the second way is for the back key.
void ErrandScene::goBack() {
    SoundManager::playTapSE();
    if (m_groupId != 0) {
        m_groupId = 0;
        rebuild();
    } else {
        popScene();
    }
}

// Unlike goBack(), closes the scene even from inside a group.
void ErrandScene::leave() {
    SoundManager::playTapSE();
    popScene();
}

void ErrandScene::keyBackClickedForScene() {
    if (!isBusy()) {
        goBack();
    }
}
