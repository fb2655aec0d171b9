#include "scenes/map/AreaMapHelp.h"

#include "db/models/StoredValue.h"
#include "text/areamap.h"
#include "ui/layout/area_map.h"
#include "ui/popup/HelpPopups.h"
#include "ui/util/UtilityForFile.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::areamap;

namespace {

struct Topic {
    const rzresource::StringResource& title;
    std::string picture;
};

const std::vector<Topic>& topics() {
    using namespace rzlayout::area_map;
    static const std::vector<Topic> all{
        {text::EVENT_HELP_MESSAGE_1, POPUP_HELP_1.getFilename()},
        {text::EVENT_HELP_MESSAGE_2, POPUP_HELP_2.getFilename()},
        {text::EVENT_HELP_MESSAGE_3, POPUP_HELP_3.getFilename()},
        {text::EVENT_HELP_MESSAGE_4, POPUP_HELP_4.getFilename()},
        {text::EVENT_HELP_MESSAGE_5, POPUP_HELP_5.getFilename()},
        {text::EVENT_HELP_MESSAGE_6, "eventopen_help_01.png"},
    };
    return all;
}

constexpr const char* kTabTalkKey = "area_map_tab_tutorial_finished_flg";

RZPopupWindow* createPicture(const std::string& file, const TapAction& close, int priority) {
    constexpr int kHeight = 260;
    return UtilityForPopup::createVirticalScrollHelpPopup({file}, close, priority, kHeight);
}

}  // namespace

RZPopupWindow* AreaMapHelp::createMenu(const std::function<void(int topic)>& choose,
                                       const TapAction& close, int priority) {
    constexpr int kRowGap = 5;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    // The window grows upwards.
    for (int topic = static_cast<int>(topics().size()) - 1; topic >= 0; --topic) {
        popup->addButton(
            topics()[topic].title, [choose, topic] { choose(topic); }, engine::Node::kNoTag,
            RZCommonButton::BUTTON_LARGE);
        popup->addHeight(kRowGap);
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitle(text::EVENT_HELP_TITLE);
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* AreaMapHelp::createTopic(int topic, const TapAction& close, int priority) {
    return createPicture(topics().at(topic).picture, close, priority);
}

RZPopupWindow* AreaMapHelp::createForColosseum(const TapAction& close, int priority) {
    return createPicture("V5.0_colosseum_help.png", close, priority);
}

bool AreaMapHelp::isTabTalkOver() {
    std::map<std::string, std::string> record{{kTabTalkKey, {}}};
    return readStore(Store::Main, record) && !record.begin()->second.empty();
}

void AreaMapHelp::endTabTalk() {
    writeStore(Store::Main, {{kTabTalkKey, "finished"}}, Write::Later);
}
