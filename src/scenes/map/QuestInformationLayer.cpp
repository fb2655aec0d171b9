#include "scenes/map/QuestInformationLayer.h"

#include "battle/signs/StatePicture.h"
#include "db/master/MstLimitBreakItem.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/quest/MstQuestGimmickInformationModel.h"
#include "db/models/master/quest/MstQuestInformationModel.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/models/user/UserQuestModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/areamap.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterTags.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/area_map.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::area_map;
using engine::Node;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
using Information = MstQuestInformationModel;
using Guide = MstQuestGimmickInformationModel;
namespace text = rzresource::areamap;

namespace {

constexpr float kWidth = 250;
constexpr float kHeight = 300;

// ---- icons ----

// Some characters are a secret until the player has seen them.
enum DisplayType { SURE = 1, RARE = 2, SECRET = 3 };

const rzlayout::Layout* shadowOf(int attribute) {
    switch (attribute) {
    case 1: return &QUEST_INFO_UNOPEN_CHARACTER_ICON_STRENGTH;
    case 2: return &QUEST_INFO_UNOPEN_CHARACTER_ICON_TECHNIQUE;
    case 3: return &QUEST_INFO_UNOPEN_CHARACTER_ICON_AGILITY;
    case 4: return &QUEST_INFO_UNOPEN_CHARACTER_ICON_SPLIT;
    case 5: return &QUEST_INFO_UNOPEN_CHARACTER_ICON_INTELIGENCE;
    default: return nullptr;
    }
}

void addLabel(Node* icon, int displayType) {
    const rzlayout::Layout* labels[] = {nullptr, &QUEST_INFO_LABEL_DEFINITELY,
                                        &QUEST_INFO_LABEL_RARE, &QUEST_INFO_LABEL_SECRET};
    if (displayType >= SURE && displayType <= SECRET) {
        Node* label = safeCreateForCCSprite(labels[displayType]->getFilename());
        UtilityForKorvel::addChildAt(icon, label, {28, 3});
    }
}

Node* createCharacterIcon(int64_t id, int displayType = 0) {
    const auto characterId = static_cast<int>(id);
    const bool isHidden =
        displayType == SECRET && !UserCharacterDictionaryModel::IsExistsByCharacterId(id);
    const auto character = MstCharacterModel::createModel(characterId);
    const rzlayout::Layout* shadow =
        isHidden && character ? shadowOf(character->attributeId) : nullptr;
    Node* icon =
        shadow
            ? safeCreateForCCSprite(shadow->getFilename())
            : static_cast<Node*>(UtilityForCharacter::createNormalCharacterIconSprite(characterId));
    if (!icon) {
        icon = Sprite::create();
    }
    addLabel(icon, displayType);
    return icon;
}

std::string fileOf(const Information::Content& item) {
    using Item = masterdb8::MstLimitBreakItem;
    constexpr int64_t kLuckDrop = 12011;
    switch (item.type) {
    case Information::ITEM_TYPE_SHIP_ENHANCE: return "common_ship_item_t.png";
    case Information::ITEM_TYPE_TREASURE_TICKET: return "item_t_treasure_ticket.png";
    case Information::ITEM_TYPE_VINCLA_PROOF: return "item_t_vincla_symbol.png";
    case Information::ITEM_TYPE_GREAT_FEAST_STONE_SPRING: return "item_t_ooutage_stone_1.png";
    case Information::ITEM_TYPE_GREAT_FEAST_STONE_SUMMER: return "item_t_ooutage_stone_2.png";
    case Information::ITEM_TYPE_GREAT_FEAST_STONE_AUTUMN: return "item_t_ooutage_stone_3.png";
    case Information::ITEM_TYPE_GREAT_FEAST_STONE_WINTER: return "item_t_ooutage_stone_4.png";
    case Information::ITEM_TYPE_COOP_MEDAL: return "item_t_CoopMedal.png";
    default: break;
    }
    const int64_t id = item.type == Information::ITEM_TYPE_LUCK_DROP ? kLuckDrop : item.contentId;
    return findRows<Item>(Item::UniqueId == id).first(&Item::thumbnailImageFileName, "");
}

Node* createIcon(const Information::Content& content) {
    if (content.type == Information::ITEM_TYPE_NONE) {
        return createCharacterIcon(content.contentId, content.displayType);
    }
    Node* icon = safeCreateForCCSprite(fileOf(content));
    addLabel(icon, content.displayType);
    return icon;
}

void addContents(InfoColumn& column, const rzlayout::Layout& title,
                 const std::vector<Information::Content>& contents) {
    if (contents.empty()) {
        return;
    }
    column.addPicture(title.getFilename());
    std::vector<Node*> icons;
    std::ranges::transform(contents, std::back_inserter(icons), createIcon);
    column.addIcons(icons);
}

// From 10000 on come the attributes.
Node* createState(int64_t id) {
    constexpr int64_t kAttributes = 9999;
    return id > kAttributes
               ? safeCreateForCCSprite(UtilityForCharacter::getQuestAttributeIconFilename(
                     static_cast<int>(id - kAttributes)))
               : Quest::createStatePicture(static_cast<Quest::StateKind>(id), 0);
}

std::vector<std::string> linesOf(const std::string& text) {
    std::vector<std::string> lines;
    std::istringstream stream(text);
    for (std::string line; std::getline(stream, line);) {
        lines.push_back(line);
    }
    return lines;
}

void addTags(InfoColumn& column, int64_t characterId) {
    column.addPicture(QUEST_INFO_TITLE_CHARACTER_TAG.getFilename());
    const auto tags = MstCharacterTagModel::getCharacterTags(characterId, true);
    if (tags.empty()) {
        column.addText(text::CHARACTER_HAS_NO_CHARACTER_TAG);
    } else {
        column.addNode(CharacterTags::createTags(tags, true));
    }
}

// ---- the guide ----

// What sets them off, in the order in which it is told.
constexpr std::pair<int, const char*> kTriggers[] = {{7, ""},
                                                     {6, "mapbattle_battleinfo_label_04.png"},
                                                     {1, "mapbattle_battleinfo_label_01.png"},
                                                     {5, "mapbattle_battleinfo_label_02.png"},
                                                     {4, "mapbattle_battleinfo_label_03.png"},
                                                     {2, "mapbattle_battleinfo_label_05.png"},
                                                     {3, "mapbattle_battleinfo_label_06.png"}};

void addGimmicks(InfoColumn& column, const Guide::Wave& wave) {
    for (const auto& [trigger, label] : kTriggers) {
        for (const Guide::Gimmick& gimmick : wave.gimmicksOf(trigger)) {
            if (*label) {
                column.addPicture(label, 2);
            }
            for (const std::string& condition : gimmick.conditionTexts) {
                column.addText(condition);
            }
            for (size_t i = 0; i < gimmick.texts.size(); ++i) {
                column.addRow(
                    i < gimmick.iconIds.size() ? createState(gimmick.iconIds[i]) : Node::create(),
                    gimmick.texts[i]);
            }
        }
    }
}

void addWave(InfoColumn& column, const Guide::Wave& wave) {
    const std::string title =
        wave.pattern > 0 ? formatText(text::INFORMATION_GUIDE_PATTERN_BATTLE.get(),
                                      wave.name.c_str(), wave.pattern)
                         : formatText(text::INFORMATION_GUIDE_BATTLE.get(), wave.name.c_str());
    column.addText(title, FontCodes::FONT_PATTERN_13, FontCodes::FONT_COLOR_YELLOW);
    for (const std::string& line : {wave.levelConditionText, wave.layout}) {
        if (!line.empty()) {
            column.addText(line);
        }
    }
    for (const std::string& status : wave.enemyStatuses) {
        column.addText(status, FontCodes::FONT_PATTERN_10);
    }
    addGimmicks(column, wave);
    column.addGap(8);
}

// With the places that they have among the best players.
void addRanked(InfoColumn& column, const rzlayout::Layout& title, const std::vector<int64_t>& ids) {
    column.addPicture(title.getFilename());
    if (ids.empty()) {
        column.addText(text::INFORMATION_GUIDE_AGGREGATE);
        return;
    }
    std::vector<Node*> icons;
    for (const int64_t id : ids) {
        icons.push_back(createCharacterIcon(id));
    }
    column.addIcons(icons);
}

}  // namespace

QuestInformationLayer* QuestInformationLayer::create(const QuestInfo& quest,
                                                     std::function<void()> closed, int priority) {
    return engine::make<QuestInformationLayer>(quest, std::move(closed), priority);
}

bool QuestInformationLayer::init(const QuestInfo& quest, std::function<void()> closed,
                                 int priority) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_quest = quest;
    m_closed = std::move(closed);
    m_priority = priority;
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();
    show(Page::Information);
    UIAnimation::showPopup(m_popup);
    return true;
}

void QuestInformationLayer::show(Page page) {
    if (m_popup) {
        m_popup->removeFromParent();
    }
    RZPopupWindow* window = RZPopupWindow::createMessagePopup(m_priority - 2, {300, 0});
    window->addYesButton([this] {
        SoundManager::playTapSE();
        close();
    });
    const auto createButton = [&](const rzlayout::Layout& on, const rzlayout::Layout& off,
                                  Page own) {
        return RZPopupWindow::createButton(
            {.isEnabled = page != own, .imageFile = (page == own ? on : off).getFilename()},
            [this, own] {
                SoundManager::playTapSE();
                own == Page::Guide && !m_hasAsked ? askForBestPlayers() : show(own);
            });
    };
    window->addHeight(8);
    window->addTwoButtons({createButton(QUEST_INFO_CHANGE_INFO_BUTTON_ON,
                                        QUEST_INFO_CHANGE_INFO_BUTTON_OFF, Page::Information),
                           createButton(QUEST_INFO_CHANGE_GUIDE_BUTTON_ON,
                                        QUEST_INFO_CHANGE_GUIDE_BUTTON_OFF, Page::Guide)});
    window->addHeight(8);
    Node* content = page == Page::Information ? createInformation() : createGuide();
    LTScrollView* view = window->buildScrollView(content, kHeight);
    window->addChild(view);
    UtilityForList::addVerticalScrollBar(window, view);
    window->addHeight(static_cast<int>(view->getContentSize().height) + 8);
    window->addTitle(m_quest.questTitle);
    window->resizeHeight();
    m_popup = window;
    addChild(window, 1);
}

// Without an answer the guide comes without them, and they are asked for again.
void QuestInformationLayer::askForBestPlayers() {
    RZCommunicationLayer::overwrapLayer(this);
    QuestRequests::requestEveryesCaptureCharacter(
        m_quest.questId, RZCommunicationLayer::agent(),
        [this](RZHttpAgent&, ASYNC_RESULT result, const QuestRequests::CaptureCharacters& best) {
            RZCommunicationLayer::unoverwrapLayer(this);
            m_hasAsked = result == ASYNC_RESULT_SUCCESS;
            m_bestPlayers = best;
            show(Page::Guide);
        });
}

Node* QuestInformationLayer::createInformation() const {
    const auto information = Information::getInformationFromQuestId(m_quest.questId);
    InfoColumn column(kWidth);
    column.addGap(4);
    if (!m_quest.isClear() && m_quest.getStamina() != 0) {
        column.addText(text::INFORMATION_FIRST_CLEAR);
    }
    if (UserQuestModel::isExistClearedDeck(m_quest.questId)) {
        column.addText(text::QUEST_TITLE_HAS_CLEAR_DECK);
    }
    column.addGap(4);
    if (information.bosses.empty()) {
        column.addPicture(QUEST_INFO_NON_AVAIRABLE.getFilename());
        return column.build();
    }
    addContents(column, QUEST_INFO_TITLE_BOSS, information.bosses);
    addTags(column, information.bosses[0].contentId);
    const std::vector<std::string> lines = linesOf(information.gimmickText);
    if (!information.stateIconIds.empty() || !lines.empty()) {
        column.addPicture(QUEST_INFO_TITLE_GIMMICK.getFilename());
        for (size_t i = 0; i < std::max(information.stateIconIds.size(), lines.size()); ++i) {
            column.addRow(i < information.stateIconIds.size()
                              ? createState(information.stateIconIds[i])
                              : Node::create(),
                          i < lines.size() ? lines[i] : std::string());
        }
    }
    addContents(column, QUEST_INFO_TITLE_CHARACTER, information.drops);
    addContents(column, QUEST_INFO_TITLE_SKILLBOOK, information.books);
    addContents(column, QUEST_INFO_TITLE_MATERIAL, information.materials);
    addContents(column, QUEST_INFO_TITLE_ITEM, information.items);
    return column.build();
}

Node* QuestInformationLayer::createGuide() const {
    const auto guide = Guide::getGimmickInformationFromQuestId(m_quest.questId, false);
    InfoColumn column(kWidth);
    column.addGap(4);
    if (m_hasAsked) {
        addRanked(column, QUEST_GUIDE_TITLE_EVERYES_LEADER_CHARACTER, m_bestPlayers.leaderIds);
        addRanked(column, QUEST_GUIDE_TITLE_EVERYES_MEMBER_CHARACTER, m_bestPlayers.memberIds);
    }
    if (!guide.recommendCharacterIds.empty()) {
        column.addPicture(QUEST_GUIDE_TITLE_RECOMMEND_CHARACTER.getFilename());
        std::vector<Node*> icons;
        for (const int64_t id : guide.recommendCharacterIds) {
            icons.push_back(createCharacterIcon(id));
        }
        column.addIcons(icons);
    }
    if (!guide.waves.empty()) {
        column.addPicture(QUEST_GUIDE_TITLE_GIMMICK.getFilename());
        for (const Guide::Wave& wave : guide.waves) {
            addWave(column, wave);
        }
    }
    return column.build();
}

void QuestInformationLayer::close() {
    const auto closed = std::exchange(m_closed, {});
    removeFromParent();
    if (closed) {
        closed();
    }
}

void QuestInformationLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    close();
}
