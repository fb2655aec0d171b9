#include "scenes/map/AreaMapHelp.h"

#include "db/models/StoredValue.h"
#include "text/areamap.h"
#include "ui/animation/TapTalk.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/area_map.h"
#include "ui/popup/HelpPopups.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForFile.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace text = rzresource::areamap;

void AreaMapHelp::showTopics() {
    using namespace rzlayout::area_map;
    constexpr int kRowGap = 5;
    // The window grows upwards.
    const std::pair<const rzresource::StringResource&, std::string> topics[] = {
        {text::EVENT_HELP_MESSAGE_6, "eventopen_help_01.png"},
        {text::EVENT_HELP_MESSAGE_5, POPUP_HELP_5.getFilename()},
        {text::EVENT_HELP_MESSAGE_4, POPUP_HELP_4.getFilename()},
        {text::EVENT_HELP_MESSAGE_3, POPUP_HELP_3.getFilename()},
        {text::EVENT_HELP_MESSAGE_2, POPUP_HELP_2.getFilename()},
        {text::EVENT_HELP_MESSAGE_1, POPUP_HELP_1.getFilename()},
    };
    const auto close = m_screen.popups().closing({});
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    for (const auto& [title, picture] : topics) {
        const auto show = [this, file = picture] {
            showPicture(file, m_screen.popups().closing([this] { showTopics(); }));
        };
        popup->addButton(title, m_screen.popups().closing(show), engine::Node::kNoTag,
                         RZCommonButton::BUTTON_LARGE);
        popup->addHeight(kRowGap);
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitle(text::EVENT_HELP_TITLE);
    popup->resizeHeight();
    m_screen.popups().show(popup, close);
}

void AreaMapHelp::showColosseum() {
    showPicture("V5.0_colosseum_help.png", m_screen.popups().closing({}));
}

void AreaMapHelp::showPicture(const std::string& file, const std::function<void()>& close) {
    constexpr int kHeight = 260;
    m_screen.popups().show(UtilityForPopup::createVirticalScrollHelpPopup(
                               {file}, close, ScreenPopups::BUTTON_PRIORITY, kHeight),
                           close);
}

bool AreaMapHelp::explainTabs(std::function<void()> ended) {
    static constexpr const char* kTalk = "ui_tutorial_tullo_talk_01.ssd";
    static constexpr const char* kKey = "area_map_tab_tutorial_finished_flg";
    std::map<std::string, std::string> record{{kKey, {}}};
    const bool isOver = readStore(Store::Main, record) && !record.begin()->second.empty();
    if (isOver || !UtilityForFile::isExistFile(kTalk)) {
        return false;
    }
    auto* cover = RZTouchStopLayer::createBlackTouchStopLayer(TouchPriority::POPUP);
    TapTalk* talk = TapTalk::create(kTalk, [cover, ended = std::move(ended)] {
        writeStore(Store::Main, {{kKey, "finished"}}, Write::Later);
        ended();
        cover->removeFromParent();
    });
    talk->setTouchPriority(ScreenPopups::BUTTON_PRIORITY);
    cover->addChild(talk);
    m_screen.getCommonMenu()->addLayerAboveHeaderMenu(cover);
    return true;
}
