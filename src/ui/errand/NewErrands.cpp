/*
 * Queues popups for errand news: a notice for a completed grade, then a window with the errands
 * just unlocked. addErrandNews() takes the news from UserErrandDataManager, clears the unlocked
 * part there, looks the ids up in ErrandBook, sorts the errands and hands them to a
 * NewErrandsCommand. The command owns its copies and builds its nodes only in execute(). A tap on
 * a row adds the errand's details as a further popup through the command's helper.
 */
#include "ui/errand/NewErrands.h"

#include <algorithm>

#include "data/errand/ErrandBook.h"
#include "engine/ColorLayer.h"
#include "framework/ui/list/WNListView.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/tobble_errand.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/errand/ErrandDetailWindow.h"
#include "ui/errand/ErrandRewards.h"
#include "ui/errand/ErrandRow.h"
#include "ui/layout/tobble_errand.h"
#include "ui/popup/Popup.h"
#include "ui/popup/PopupOverlay.h"
#include "ui/popup/RZMultiPopupCommand.h"
#include "ui/popup/RZMultiPopupHelper.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZCommonButton.h"

using engine::Node;
using namespace rzlayout::tobble_errand;

namespace {

// Indexed by the grade itself, so the order must follow the values of ERRAND_GRADE: a grade of 3
// takes the master file.
constexpr const char* kTitles[] = {nullptr, "reward_logo_dailymission_beginner_02_anim.ssd",
                                   "reward_logo_dailymission_middle_02_anim.ssd",
                                   "reward_logo_dailymission_master_02_anim.ssd",
                                   "reward_logo_dailymission_challenge_02.ssd"};

// Keeps what the window needs until execute() is called. The callbacks of the window use this
// object and its errands, so it must live as long as they can be called.
class NewErrandsCommand : public RZMultiPopupCommand {
public:
    NewErrandsCommand(int priority, int touchPriority, ERRAND_GRADE grade,
                      std::vector<Errand> errands)
        : RZMultiPopupCommand(priority), m_grade(grade), m_errands(std::move(errands)) {
        setTouchPriority(touchPriority);
    }

    void execute() override {
        showPopup(PopupOverlay::create(createWindow(), getTouchPriority(),
                                       [this] { closePopupByTap(); }));
    }

private:
    Node* createWindow() {
        Node* window = Node::create();
        // The children are placed from this point and not from a corner of the frame, which is why
        // the title has x 0.
        window->setPosition(UtilityForKorvel::getGameWindowCenter() - engine::Point{0, 20});
        Node* frame = UtilityForLayout::safeCreateForCCSprite("tobbleman_reward_get_window.png");
        frame->setPosition({0, -16});
        window->addChild(frame);
        if (RZSSPlayer* const title = RZSSPlayer::create(kTitles[m_grade], 1)) {
            title->setPosition({0, 167});
            window->addChild(title);
        }
        window->addChild(createList());
        const engine::Rect text = TOBBLE_ERRAND_NEW_UNLOCKED_CHALLENGE_TEXT.getRect();
        Node* hint = RZTextArea::createTextAreaAutoResizeHeight(
            rzresource::tobble_errand::TOBBLE_ERRAND_NEW_UNLOCKED_CHALLENGE_TEXT, text.width,
            {.pattern = FontCodes::FONT_PATTERN_16_B,
             .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
        // The height of the text depends on its content, so its middle is put on the middle of the
        // layout's rectangle: an x of 10 and a width of 200 give 110.
        hint->setAnchorPoint({0.5f, 0.5f});
        hint->setPosition({text.x + text.width / 2, text.y + text.height / 2});
        window->addChild(hint);
        RZCommonButton* ok = RZCommonButton::createSmallButton(rzresource::common::OK_STR.get());
        ok->setCallback([this] { closePopupByTap(); });
        ok->setPosition(TOBBLE_ERRAND_NEW_UNLOCKED_CLOSE_BUTTON.getPoint());
        window->addChild(packageListButtons({ok}, getTouchPriority()));
        return window;
    }

    Node* createList() {
        const engine::Rect area = TOBBLE_ERRAND_NEW_UNLOCKED_SCROLL_VIEW_LAYER.getRect();
        engine::ColorLayer* ground = engine::ColorLayer::create({0, 0, 0, 255});
        ground->setContentSize(area.size());
        ground->setPosition(area.origin());
        auto* list = lussetApp::ui::WNListView::createVertical(area.size());
        list->setSpaces({.row = 5, .left = 5});
        list->setTouchPriority(getTouchPriority());
        for (const Errand& errand : m_errands) {
            // The callback refers to the element in m_errands and not to a copy; adding or
            // removing elements while the rows exist could leave it dangling.
            list->addItem(ErrandRow::asButton(ErrandRow::create(errand, ErrandRow::listOf(m_grade)),
                                              getTouchPriority(),
                                              [this, &errand] { explain(errand); }));
        }
        ground->addChild(list);
        UtilityForList::addVerticalScrollBar(ground, list->getScrollView(), Node::kNoTag,
                                             {.rightInset = 2});
        return ground;
    }

    void explain(const Errand& errand) {
        SoundManager::playTapSE();
        // Makes closing functions: given what shall follow, it returns one that plays the sound,
        // closes the popup and hands the follow-up to the helper. The follow-up is captured by
        // value because the function is called after explain() has returned.
        const auto closing = [this](const std::function<void()>& then) {
            return [this, then] {
                SoundManager::playTapSE();
                getHelper()->closePopup(false, then);
            };
        };
        const Popup popup = ErrandDetailWindow::create(errand);
        getHelper()->addNewPopup(PopupOverlay::create(popup.create(getTouchPriority(), closing),
                                                      getTouchPriority(), popup.getBack(closing)),
                                 {});
    }

    ERRAND_GRADE m_grade;
    std::vector<Errand> m_errands;
};

}  // namespace

void addErrandNews(RewardPopupHelper& popups, int priority) {
    UserErrandDataManager& news = UserErrandDataManager::getInstance();
    if (const auto completed = ErrandRewards::completed(news.getCompletedErrandGrade())) {
        popups.addNotice(*completed, priority);
    }
    const UserErrandDataManager::Unlocked opened = news.getNewUnlockedErrands();
    // Comes after the copy above, which it would otherwise empty, and before the early return, so
    // news that leads to no list is forgotten too.
    news.clearNewUnlockedErrands();
    std::vector<Errand> errands;
    for (const int64_t id : opened.errandIds) {
        if (const Errand* errand = ErrandBook::getInstance().find(id)) {
            errands.push_back(*errand);
        }
    }
    if (errands.empty() || opened.grade == ERRAND_GRADE_NONE) {
        return;
    }
    // Those that open others come first, by their numbers; the rest stays as it came.
    const std::vector<int64_t> parents =
        UserErrandDataManager::extractParentGradeErrandIds(opened.grade, opened.errandIds);
    // The key is the place in parents, or one past its end for the others. With parents 7, 3 the
    // errands 3, 5, 7, 9 get the keys 1, 2, 0, 2 and end as 7, 3, 5, 9.
    std::ranges::stable_sort(errands, {}, [&parents](const Errand& errand) {
        return std::ranges::find(parents, errand.id) - parents.begin();
    });
    popups.addCommand(std::make_unique<NewErrandsCommand>(
        priority + 1, RewardPopupHelper::TOUCH_PRIORITY, opened.grade, std::move(errands)));
}
