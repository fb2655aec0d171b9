#include "scenes/boardgame/BoardAreaPopups.h"

#include "data/boardgame/MapGameEventDataManager.h"
#include "db/models/Rows.h"
#include "db/models/master/boardgame/MstMapGameInformationModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardFilms.h"
#include "sound/SoundManager.h"
#include "text/mapgame_areaselect.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/mapgame_areaselect.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
using Drop = MstMapGameInformationModel::Drop;
namespace place = rzlayout::mapgame_areaselect;
namespace text = rzresource::mapgame_areaselect;

namespace {

constexpr int kNumberFont = 27;
// From here on leaving costs a lap.
constexpr int kLapToLose = 2;

// On the plate.
Point pointOf(const Layout& layout) {
    return layout.getCenterPoint(place::SELECTINFO_LAYER_BASE.getRect().size());
}

Sprite* add(Node* plate, const Layout& layout, int z = 1) {
    Sprite* const sprite = UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
    sprite->setPosition(pointOf(layout));
    plate->addChild(sprite, z);
    return sprite;
}

RZLabelAtlas* addNumber(Node* plate, const Layout& layout, int number) {
    Sprite* const word = add(plate, layout, 3);
    word->setAnchorPoint({0, 0.5f});
    RZLabelAtlas* const label = RZLabelAtlas::create(std::to_string(number), kNumberFont);
    if (label) {
        label->setAnchorPoint({1, 0.5f});
        label->setPosition(word->getPosition() + Point{85, 0});
        plate->addChild(label, 3);
    }
    return label;
}

void addName(Node* plate, const std::string& name, const Layout& layout) {
    RZSlideText* const line = RZSlideText::create(name, layout);
    line->setAnchorPoint({0.5f, 0.5f});
    line->setPosition(pointOf(layout));
    line->startInnerScheduler();
    plate->addChild(line, 6);
}

Node* iconOf(const Drop& drop) {
    using Info = MstMapGameInformationModel;
    static constexpr struct {
        Info::CONTENT_TYPE type;
        const char* file;
    } kPictures[] = {
        {Info::CONTENT_TYPE_SHIP_ENHANCE, "common_ship_item_t.png"},
        {Info::CONTENT_TYPE_MONEY, "common_crell_item_t.png"},
        {Info::CONTENT_TYPE_JEWEL, "common_jewele_t.png"},
        {Info::CONTENT_TYPE_TREASURE_TICKET, "item_t_treasure_ticket.png"},
        {Info::CONTENT_TYPE_VINCLA_PROOF, "item_t_vincla_symbol.png"},
    };
    for (const auto& picture : kPictures) {
        if (picture.type == drop.contentType) {
            return UtilityForLayout::safeCreateForCCSprite(picture.file);
        }
    }
    if (drop.contentType == Info::CONTENT_TYPE_UNKNOWN) {
        return UtilityForCharacter::createNormalCharacterIconSprite(
            static_cast<int>(drop.contentId));
    }
    const auto item =
        findRows<MstLimitBreakItemModel>(MstLimitBreakItemModel::UniqueId == drop.contentId)
            .first();
    return item ? UtilityForLayout::safeCreateForCCSprite(item->thumbnailImageFileName) : nullptr;
}

void addDrops(InfoColumn& column, const Layout& title, const std::vector<Drop>& drops) {
    std::vector<Node*> icons;
    for (const Drop& drop : drops) {
        if (Node* const icon = drop.isDisplayed ? iconOf(drop) : nullptr) {
            icons.push_back(icon);
        }
    }
    if (!icons.empty()) {
        column.addPicture(title.getFilename());
        column.addIcons(icons);
    }
}

void addLastBoss(InfoColumn& column, const BoardArea& area,
                 const std::optional<MstMapGameInformationModel>& info) {
    const BoardBoss* const boss = area.lastBoss();
    const int lap = MapGameEventDataManager::getInstance().getLapLevel(area.id());
    column.addPicture(place::ENTER_TITLE_BOSS.getFilename());
    if (!boss) {
        return;
    }
    column.addNode(
        UtilityForCharacter::createNormalCharacterIconSprite(static_cast<int>(boss->characterId)));
    column.addText(
        formatText(text::ENTER_BOSS_POINT.get(),
                   BoardNumbers::getPoints(boss->points, lap, area.row.treasurePointCoefficient)));
    if (info) {
        column.addText(formatText(text::ENTER_BOSS_HP.get(),
                                  BoardNumbers::getStamina(info->lastBossStamina, lap,
                                                           area.row.enemyStaminaCoefficient)));
        column.addText(formatText(
            text::ENTER_BOSS_ATTACK.get(),
            BoardNumbers::getAttack(info->lastBossAttack, lap, area.row.enemyAttackCoefficient)));
    }
}

Node* describe(const BoardArea& area, float width) {
    const auto info = MstMapGameInformationModel::getInformationFromMapGameId(area.id());
    InfoColumn column(width);
    addLastBoss(column, area, info);
    std::vector<Node*> others;
    for (const BoardBoss& boss : area.bosses) {
        if (!boss.isLast) {
            others.push_back(UtilityForCharacter::createNormalCharacterIconSprite(
                static_cast<int>(boss.characterId)));
        }
    }
    column.addIcons(others);
    if (area.intruder) {
        column.addPicture(place::ENTER_TITLE_INFO_INTRUSION.getFilename());
        column.addIcons({UtilityForCharacter::createNormalCharacterIconSprite(
            static_cast<int>(area.intruder->characterId))});
    }
    if (info) {
        addDrops(column, place::ENTER_TITLE_INFO_01, info->getQuestDropCharacters());
        addDrops(column, place::ENTER_TITLE_INFO_02, info->getMapDrops());
        addDrops(column, place::ENTER_TITLE_INFO_03, info->getQuestDrops());
    }
    return column.build();
}

void askToSetSail(RZNormalScene& screen, const BoardArea& area, const std::function<void()>& go) {
    const int lap = MapGameEventDataManager::getInstance().getLapLevel(area.id());
    const auto no = screen.popups().closing();
    screen.popups().show(UtilityForPopup::createLabelOnlyConfirmPopup(
                             formatText(text::START_ASK.get(), area.row.name.value()),
                             {lap < kLapToLose ? text::START_ATTENTION_B : text::START_ATTENTION_A},
                             screen.popups().closing(go), no, ScreenPopups::BUTTON_PRIORITY, true),
                         no);
}

}  // namespace

Node* BoardAreaPopups::createPlate(const BoardArea& area, int oldLap) {
    const auto& event = MapGameEventDataManager::getInstance();
    const int lap = event.getLapLevel(area.id());
    const bool isOpen = BoardAreas::isOpen(area.id());
    Node* const plate = Node::create();
    plate->setPosition(place::SELECTINFO_LAYER_BASE.getPoint());
    if (const BoardBoss* const boss = area.lastBoss()) {
        Sprite* const mask =
            UtilityForLayout::safeCreateForCCSprite(place::SELECTINFO_BOSS_IMAGE.getFilename());
        Sprite* const figure =
            UtilityForCharacter::createCharacterSpeechSprite(static_cast<int>(boss->characterId));
        if (figure) {
            figure->setScale(0.8f);
            figure->setPosition({80, 64});
        }
        if (Node* const masked = figure ? CCMask::create(mask, figure) : nullptr) {
            masked->setPosition(pointOf(place::SELECTINFO_BOSS_IMAGE));
            plate->addChild(masked);
        }
    }
    const auto bonus = event.getBonusVoyages(area.id());
    if (isOpen && bonus.count > 0) {
        add(plate, bonus.isSuper ? place::SELECTINFO_SUPER_BONUS_LIMIT_TIME_MARK
                                 : place::SELECTINFO_BONUS_LIMIT_TIME_MARK);
        if (RZLabelAtlas* const count = RZLabelAtlas::create(std::to_string(bonus.count), 28)) {
            count->setAnchorPoint({0.5f, 0.5f});
            count->setPosition(pointOf(place::SELECTINFO_BONUS_LIMIT_TIME_COUNT));
            plate->addChild(count, 2);
        }
    } else if (BoardAreas::isCleared(area.id())) {
        add(plate, place::SELECTINFO_CLEAR_MARK);
    } else if (isOpen && BoardAreas::isNew(area.id())) {
        add(plate, place::SELECTINFO_NEW_MARK);
    }
    if (lap > 0) {
        RZLabelAtlas* const label =
            addNumber(plate, place::SELECTINFO_BONUS, oldLap > 0 ? oldLap : lap);
        if (label && oldLap > 0 && oldLap != lap) {
            RZSSPlayer* const film = BoardFilms::play(
                plate, oldLap < lap ? text::LAP_LEVEL_UP_ANIM : text::LAP_LEVEL_DOWN_ANIM,
                label->getPosition(), [label, lap] { label->setString(std::to_string(lap)); });
            if (!film) {
                label->setString(std::to_string(lap));
            }
        }
    }
    if (area.getRollStamina() > 0) {
        addNumber(plate, place::SELECTINFO_MAPSTAMINA, area.getRollStamina());
    }
    addName(plate, area.row.name, place::SELECTINFO_AREA_NAME);
    addName(plate, area.row.subName, place::SELECTINFO_AREA_SUBNAME);
    if (!isOpen) {
        add(plate, place::SELECTINFO_LOCK, 7);
    }
    return plate;
}

void BoardAreaPopups::showWhatAwaits(RZNormalScene& screen, const BoardArea& area,
                                     const std::function<void()>& go) {
    constexpr float kWidth = 250;
    constexpr float kMostHeight = 256;
    const auto back = screen.popups().closing();
    RZPopupWindow* const popup =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {300, 0});
    popup->addTwoButton(text::ENTER_BTN_IN, screen.popups().closing([&screen, area, go] {
        askToSetSail(screen, area, go);
    }),
                        text::ENTER_BTN_CANCEL, back);
    popup->addHeight(RZPopupWindow::MARGIN);
    LTScrollView* const view = popup->buildScrollView(describe(area, kWidth), kMostHeight);
    popup->addChild(view);
    UtilityForList::addVerticalScrollBar(popup, view);
    popup->addHeight(static_cast<int>(view->getContentSize().height));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitle(area.row.name);
    popup->resizeHeight();
    screen.popups().show(popup, back);
}
