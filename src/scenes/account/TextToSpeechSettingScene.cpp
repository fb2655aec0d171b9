/*
 * Shows a single switch for the speech setting with an explanation below a common title. The
 * switch starts at the stored value and writes each change at once, so there is no step that
 * saves, and leaving the screen has nothing to do but to open the scene that m_back makes.
 */
#include "scenes/account/TextToSpeechSettingScene.h"

#include "db/models/user/UserTextToSpeechSettingModel.h"
#include "sound/SoundManager.h"
#include "text/text_to_speech.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/TwoButtonRow.h"

using namespace rzresource::text_to_speech;

void TextToSpeechSettingScene::initAppearance() {
    constexpr engine::Size kRow{240, 30};
    setBackground();
    setSceneTitleWithBackButton(TITLE);
    setCommonMenu(HEADER_NORMAL);
    m_isBackKeyEnabled = true;

    RZPopupWindow* panel = RZPopupWindow::createMessagePopup(TouchPriority::LIST);
    TwoButtonRow* row = TwoButtonRow::createOnOff(
        "", UserTextToSpeechSettingModel::loadSetting(),
        [](bool isOn) { UserTextToSpeechSettingModel::writeSetting(isOn); },
        {.width = kRow.width, .priority = TouchPriority::LIST});
    // The row is placed by the panel first and moved afterwards, to the left by a sixth of its
    // width: 240 / 6 = 40.
    panel->addItem(row);
    // The row leaves room for a caption.
    row->setPositionX(row->getPositionX() - kRow.width / 6);
    panel->addHeight(2 * RZPopupWindow::MARGIN);
    panel->addTextAreaWithInnerWidthMargin(EXPLANATION, RZPopupWindow::MARGIN,
                                           FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_12,
                                           AUTO_LINE_BREAK_WORDS);
    panel->addHeight(RZPopupWindow::MARGIN);
    panel->addTitle(TITLE);
    // The height is settled when all the content is in, before the panel goes on the screen.
    panel->resizeHeight();
    getBaseLayer()->addChild(panel);
    startFade();
}

void TextToSpeechSettingScene::backButtonPressed() {
    SoundManager::playTapSE();
    topScene(m_back());
}
