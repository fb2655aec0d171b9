/*
 * Runs one large download behind a slideshow of area pictures and random sentences. The app's
 * version is asked for first: an outdated app gets a popup that leads to the update, otherwise the
 * download starts. From then on a timer changes picture and sentence, while callbacks of the
 * download move the progress bar and show or hide the cancel button. Cancelling and the notice at
 * the end both leave through backButtonPressed, which acts only once.
 */
#include "scenes/download/ResourceAllDownloadScene.h"

#include <random>

#include "data/start/AppVersion.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/Actions.h"
#include "engine/FileUtils.h"
#include "engine/Sprite.h"
#include "framework/json/JsonTree.h"
#include "framework/platform/UpdateExecuter.h"
#include "scenes/map/AreaMapBgSprite.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/download_setting.h"
#include "text/initialize.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/WatchedDownload.h"
#include "ui/layout/common.h"
#include "ui/layout/download_setting.h"
#include "ui/popup/Popup.h"
#include "ui/popup/RZLoadingPopup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"

namespace {

// Depths in the base layer, where higher ones lie in front. BALLOON to CANCEL count on from MASK,
// giving 4 to 7, so the cancel button stays above everything else that is added here.
enum Depth { PICTURE = 1, MASK = 3, BALLOON, PROGRESS, QUESTION, CANCEL };

constexpr float kPictureTime = 8;

// Returns an empty list if the file can't be read, and skips entries that aren't strings. With an
// empty list the screen simply has no balloon.
std::vector<std::string> readWords() {
    std::string text;
    std::vector<std::string> words;
    if (engine::FileUtils::read("resource_download_word.json", text)) {
        const JsonTree list(text);
        for (const yajl_val word : arrayItems(list)) {
            if (YAJL_IS_STRING(word)) {
                words.emplace_back(YAJL_GET_STRING(word));
            }
        }
    }
    return words;
}

// The count must not be zero, as it is the divisor. The result lies between 0 and count - 1.
size_t pick(size_t count) {
    return std::random_device()() % count;
}

}  // namespace

void ResourceAllDownloadScene::initAppearance() {
    m_isBackKeyEnabled = true;
    checkVersion();
}

void ResourceAllDownloadScene::checkVersion() {
    // Any result but success starts nothing here, neither the popup nor the download.
    askServer(this, AppVersion::fetch, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            AppVersion::get().needsUpdate ? askForUpdate() : download();
        }
    });
}

// The popup stays open, as this version of the game can't go on.
void ResourceAllDownloadScene::askForUpdate() {
    using namespace rzresource::initialize;
    const Popup popup{.title = POPUP_TITLE_RECOMMAND,
                      .rows = {MSG_NEED_UPDATE},
                      .buttons = {Popup::ok(UpdateExecuter::startUpdate)}};
    RZPopupWindow* const window = popup.create(TouchPriority::POPUP);
    getBaseLayer()->addChild(window);
    UIAnimation::showPopup(window);
}

void ResourceAllDownloadScene::download() {
    const float center = rzlayout::common::BLACK_BACKGROUND.getCenterPoint().x;
    m_progress = RZLoadingPopup::createForAllDownload();
    m_progress->setAnchorPoint({0.5f, 0});
    m_progress->setPosition({center, 60});
    getBaseLayer()->addChild(m_progress, PROGRESS);
    UIAnimation::showPopup(m_progress);
    addCancelButton(false);

    m_words = readWords();
    // m_balloon is set only if there are words; changeWord relies on that.
    if (!m_words.empty()) {
        m_balloon = UtilityForLayout::safeCreateForCCSprite("scenario_comment_normal7_3.png");
        m_balloon->setPosition({center, 210});
        getBaseLayer()->addChild(m_balloon, BALLOON);
        UIAnimation::showPopup(m_balloon);
    }
    engine::Sprite* mask =
        UtilityForLayout::safeCreateForCCSprite("common_resource_all_download_mask.png");
    mask->setPosition(UtilityForKorvel::getGameWindowCenter());
    getBaseLayer()->addChild(mask, MASK);
    // The first picture is shown at once, since the timer first fires after kPictureTime seconds.
    // The balloon has to exist by now, or it would stay blank until then.
    changePicture(0);
    schedule(&ResourceAllDownloadScene::changePicture, kPictureTime);

    SoundManager::fadeOutAndPlayBGM("bgm_03_fun.ogg");
    // The callbacks read m_cancel anew each time, because addCancelButton replaces that node.
    getBaseLayer()->addChild(
        WatchedDownload::create({}, {.progressed =
                                         [this](int percentage, int) {
                                             m_progress->setProgressPercentage(
                                                 static_cast<float>(percentage));
                                         },
                                     .interrupted = [this] { m_cancel->setVisible(false); },
                                     .resumed = [this] { m_cancel->setVisible(true); },
                                     .finished = [this] { finished(); }}),
        QUESTION);
}

void ResourceAllDownloadScene::addCancelButton(bool isCancelled) {
    // The old button goes first, so that there is only one. The new one is either a working cancel
    // button or, once the player is leaving, a disabled one with another label.
    if (m_cancel) {
        m_cancel->removeFromParent();
    }
    RZCommonButton* button = RZPopupWindow::createButton(
        isCancelled ? rzresource::download_setting::NOW_CANCEL : rzresource::common::CANCEL_STR,
        [this] { backButtonPressed(); });
    button->setEnabled(!isCancelled);
    button->setPosition({rzlayout::common::BLACK_BACKGROUND.getCenterPoint().x, 30});
    m_cancel = UtilityForLayout::packageCommonButton(button, TouchPriority::TITLE);
    getBaseLayer()->addChild(m_cancel, CANCEL);
}

void ResourceAllDownloadScene::changePicture(float) {
    changeWord();
    std::vector<MstAreaModel> areas = MstAreaModel::getAllNormalArea();
    // Leaves out the area shown last, so that the same picture doesn't come twice in a row.
    std::erase_if(areas, [this](const MstAreaModel& area) { return area.areaId == m_areaId; });
    // Not every area has a picture.
    AreaMapBgSprite* picture = nullptr;
    // Each area that was tried leaves the list, so the loop ends after at most as many rounds as
    // there are areas. With three areas of which only one has a texture, it takes between one and
    // three picks.
    while (!areas.empty() && !(picture && picture->getTexture())) {
        const size_t index = pick(areas.size());
        m_areaId = static_cast<int>(areas[index].areaId);
        picture = AreaMapBgSprite::create(m_areaId);
        areas.erase(areas.begin() + static_cast<ptrdiff_t>(index));
    }
    // Null means that there was no other area to try, so the present picture stays.
    if (!picture) {
        return;
    }
    getBaseLayer()->addChild(picture, PICTURE);
    // The old picture is removed only when the new one has faded in over it, so no gap shows
    // between them. The first picture has no predecessor and appears without a fade.
    if (engine::Node* old = std::exchange(m_picture, picture)) {
        constexpr float kTime = 2 * UIAnimation::DEFAULT_DURATION;
        UIAnimation::fadeInAll(picture, engine::Call::create([old] { old->removeFromParent(); }),
                               kTime);
    }
}

void ResourceAllDownloadScene::changeWord() {
    if (!m_balloon) {
        return;
    }
    m_balloon->removeAllChildren();
    const engine::Size& size = m_balloon->getContentSize();
    // The balloon exists only when m_words isn't empty, so pick gets a count above zero.
    RZTextArea* word = RZTextArea::createTextArea(m_words[pick(m_words.size())],
                                                  rzlayout::download_setting::RANDOM_POPUP_WORD);
    word->setAnchorPoint({0.5f, 0.5f});
    word->setPosition({size.width / 2 + 4, size.height / 2 + 4});
    m_balloon->addChild(word);
}

void ResourceAllDownloadScene::finished() {
    m_cancel->setVisible(false);
    popups().showNotice(rzresource::download_setting::DOWNLOAD_END,
                        [this] { backButtonPressed(); });
}

// The player leaves at once; the file that is on its way still arrives.
void ResourceAllDownloadScene::backButtonPressed() {
    // A second call does nothing, so m_back makes only one scene even if the button is tapped
    // twice or the notice is closed after a cancel.
    if (!std::exchange(m_isLeaving, true)) {
        SoundManager::playTapSE();
        // There is no button yet if the player leaves before the download has begun, for instance
        // while the version is being asked for.
        if (m_cancel) {
            addCancelButton(true);
        }
        topScene(m_back());
    }
}
