/*
 * Opens the explanations of a map over its screen: topics with pictures, one picture for the
 * colosseum, and a talk on a black layer that stops touches. The talk is recorded in the store
 * when it ends, and that record keeps it from being given again.
 */
#include "scenes/map/AreaMapHelp.h"

#include "db/models/StoredValue.h"
#include "text/areamap.h"
#include "ui/animation/TapTalk.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/area_map.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForFile.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace text = rzresource::areamap;

void AreaMapHelp::showTopics() {
    using namespace rzlayout::area_map;
    showHelpTopics(m_screen, text::EVENT_HELP_TITLE,
                   {{text::EVENT_HELP_MESSAGE_1, {POPUP_HELP_1.getFilename()}},
                    {text::EVENT_HELP_MESSAGE_2, {POPUP_HELP_2.getFilename()}},
                    {text::EVENT_HELP_MESSAGE_3, {POPUP_HELP_3.getFilename()}},
                    {text::EVENT_HELP_MESSAGE_4, {POPUP_HELP_4.getFilename()}},
                    {text::EVENT_HELP_MESSAGE_5, {POPUP_HELP_5.getFilename()}},
                    {text::EVENT_HELP_MESSAGE_6, {"eventopen_help_01.png"}}});
}

void AreaMapHelp::showColosseum() {
    showHelpPictures(m_screen, {"V5.0_colosseum_help.png"});
}

bool AreaMapHelp::explainTabs(std::function<void()> ended) {
    static constexpr const char* kTalk = "ui_tutorial_tullo_talk_01.ssd";
    static constexpr const char* kKey = "area_map_tab_tutorial_finished_flg";
    std::map<std::string, std::string> record{{kKey, {}}};
    // A record that can't be read or has an empty value counts as not yet seen.
    const bool isOver = readStore(Store::Main, record) && !record.begin()->second.empty();
    // Where nothing is shown, "ended" isn't called either, so the caller must go on by itself when
    // it gets false.
    if (isOver || !UtilityForFile::isExistFile(kTalk)) {
        return false;
    }
    auto* cover = RZTouchStopLayer::createBlackTouchStopLayer(TouchPriority::POPUP);
    // The cover goes last: the talk that runs this function is its child and goes with it.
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
