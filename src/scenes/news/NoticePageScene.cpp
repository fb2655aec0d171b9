#include "scenes/news/NoticePageScene.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/map/AreaMapBgSprite.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/news/NoticeLinks.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/UtilityForList.h"
#include "ui/util/UtilityForScene.h"

using engine::Node;
using engine::Sprite;

namespace {

constexpr float kWidth = 310;
constexpr float kTextWidth = 280;
constexpr float kDimming = 0.6f;
const engine::Rect kListArea{5, 55, kWidth, 325};

struct Page {
    NoticePage page;
    const char* path;
    const char* listName;
    const rzresource::StringResource& title;
    bool isOfIsland;  // behind it lies the island of the events, and pictures are larger
};

const Page& find(NoticePage page) {
    using namespace rzresource::misc_menu;
    static const Page kPages[] = {
        {NoticePage::Operators, "/steering_informations", "steering_information_data",
         STEERING_INFORMATION, false},
        {NoticePage::Campaigns, "/campaign_informations", "campaign_information_data",
         STEERING_INFORMATION, false},
        {NoticePage::OldEvents, "/reprint_event_informations", "reprint_event_informations",
         REPRINT_EVENT_INFORMATIONS, true},
        {NoticePage::SuperEvolutions, "/super_evolution_informations",
         "super_evolution_informations", SUPER_EVOLUTION_CHARACTER_INFORMATIONS, true},
    };
    return *std::ranges::find(kPages, page, &Page::page);
}

void addPicture(InfoColumn& column, const std::string& file, float scale) {
    Sprite* picture = file.empty() ? nullptr : Sprite::create(file);
    if (picture) {
        picture->setScale(std::min(scale, kWidth / picture->getContentSize().width));
        Node* place = Node::create();
        place->setContentSize({picture->getContentSize().width * picture->getScaleX(),
                               picture->getContentSize().height * picture->getScaleY()});
        picture->setAnchorPoint({});
        place->addChild(picture);
        column.addNode(place);
    }
}

}  // namespace

void NoticePageScene::initAppearance() {
    const Page& page = find(m_page);
    if (page.isOfIsland) {
        getBaseLayer()->addChild(AreaMapBgSprite::create(MstAreaModel::SPECIAL_AREA_ID));
        getBaseLayer()->addChild(UtilityForScene::createBlackBackground(kDimming));
    } else {
        setDimBackground();
    }
    setSceneLongTitleWithBackButton(page.title, true);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setEnabled(false);
    askServer(
        this,
        [this, &page](RZHttpAgent& agent, auto done) {
            requestNoticeEntries(page.path, page.listName, m_pictures, agent, std::move(done));
        },
        [this](ASYNC_RESULT result, std::vector<NoticeEntry> entries) {
            m_isBackKeyEnabled = true;
            result == ASYNC_RESULT_SUCCESS ? showList(entries) : popScene();
        });
}

void NoticePageScene::showList(const std::vector<NoticeEntry>& entries) {
    constexpr float kLarger = 1.2f;
    const float scale = find(m_page).isOfIsland ? kLarger : 1;
    auto* list = lussetApp::ui::WNListView::createVertical(kListArea.size());
    list->setPosition(kListArea.origin());
    list->setSpaces({.row = 6});
    list->setTouchPriority(TouchPriority::LIST);
    list->registerEventListener(this);
    for (const NoticeEntry& entry : entries) {
        InfoColumn column(kWidth);
        if (!entry.title.empty()) {
            column.addNode(RZLabelTTF::createNormalFont(entry.title, FontCodes::FONT_PATTERN_16_B));
        }
        addPicture(column, entry.image, scale);
        if (entry.characterId != -1) {
            if (const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
                    static_cast<int>(entry.characterId))) {
                column.addRow(RZCharacterIconSprite::create(*character), character->name);
            }
        }
        for (const NoticeEntry::Step& step : entry.steps) {
            addPicture(column, step.image, 1);
            addText(column, step.title);
            addText(column, step.description);
        }
        addText(column, entry.description);
        list->addItem(column.build());
    }
    getBaseLayer()->addChild(list);
    UtilityForList::addVerticalScrollBar(getBaseLayer(), list);
    UIAnimation::fadeInAll(list);
}

void NoticePageScene::addText(InfoColumn& column, const std::string& text) {
    if (!text.empty()) {
        m_texts.emplace_back(RZTextArea::createTextAreaAutoResizeHeight(
            text, kTextWidth, {.pattern = FontCodes::FONT_PATTERN_13}));
        column.addNode(m_texts.back());
    }
}

void NoticePageScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                        lussetApp::ui::WNListViewEventArgs* args) {
    for (const engine::Ref<RZTextArea>& text : m_texts) {
        if (const auto* link = args->touch && text->isRunning()
                                   ? text->findImageObject(args->touch->getLocation())
                                   : nullptr) {
            SoundManager::playTapSE();
            NoticeLinks::follow(*this, *link, 0);
            return;
        }
    }
}

void NoticePageScene::backButtonPressed() {
    SoundManager::playTapSE();
    popScene();
}
