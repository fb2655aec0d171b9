/*
 * Builds what the player sees of a board area: the plate beside the carousel and the popup that
 * leads to a voyage. createPlate lays pictures, words and numbers on one node; where PlateChanges
 * holds an older value, the old and the new node are both built and turn swaps them during a film.
 * showWhatAwaits has describe fill a column with bosses and drops, and its button leads to
 * askToSetSail, whose yes runs the caller's function.
 */
#include "scenes/boardgame/BoardAreaPopups.h"

#include "db/models/Rows.h"
#include "db/models/master/boardgame/MstMapGameInformationModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/mapgame_areaselect.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mapgame_areaselect.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
using Drop = MstMapGameInformationModel::Drop;
namespace place = rzlayout::mapgame_areaselect;
namespace text = rzresource::mapgame_areaselect;

namespace {

// From here on leaving costs a lap.
constexpr int kLapToLose = 2;

// The layout's middle, from the plate's corner.
Point pointOf(const Layout& layout) {
    // All parts are measured against the plate's size, so they fit only on a node whose origin is
    // the plate's corner. The group of addBonus has no position of its own and therefore
    // qualifies.
    return layout.getCenterPoint(place::SELECTINFO_LAYER_BASE.getRect().size());
}

// The z orders on a plate: 1 for marks, 2 for the bonus, 3 for words and numbers, 6 for names, 7
// for the lock and 12 for the film of a change, which so covers what it changes.
Sprite* add(Node* plate, const Layout& layout, int z = 1) {
    Sprite* const sprite = UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
    sprite->setPosition(pointOf(layout));
    plate->addChild(sprite, z);
    return sprite;
}

void addWord(Node* plate, const Layout& layout) {
    add(plate, layout, 3)->setAnchorPoint({0, 0.5f});
}

// Adds a number after the word that stands at "layout".
Node* addNumber(Node* plate, const Layout& layout, int number) {
    RZLabelAtlas* const label =
        RZLabelAtlas::create(std::to_string(number), RZLabelAtlas::FONT_TYPE_MAPGAME_B_18);
    if (label) {
        // The word starts at the layout's point and grows to the right, the number ends 85 to the
        // right of it and grows to the left. Both share that width, so a longer number comes
        // nearer to the word.
        label->setAnchorPoint({1, 0.5f});
        label->setPosition(pointOf(layout) + Point{85, 0});
        plate->addChild(label, 3);
    }
    // May be null; createPlate and turn check for that before they use it.
    return label;
}

// How many voyages still bring more, or a shining sign for the last one.
Node* addBonus(Node* plate, const MapGameEventDataManager::BonusVoyages& bonus) {
    // The group gathers sign, mark and count under one node, so that turn can hide or show them
    // together.
    Node* const group = Node::create();
    plate->addChild(group, 2);
    // A count of 0 gets the sign, a higher one its number on a mark. Callers must keep negative
    // counts away, as these would be written out like any other number.
    if (bonus.count == 0) {
        const Layout& sign = bonus.isSuper ? place::SELECTINFO_SUPER_BONUS_MAP_ICON_SSD
                                           : place::SELECTINFO_BONUS_MAP_ICON_SSD;
        if (RZSSPlayer* const film = RZSSPlayer::create(sign.getFilename(), 0)) {
            film->setPosition(pointOf(sign));
            group->addChild(film);
        }
        return group;
    }
    add(group, bonus.isSuper ? place::SELECTINFO_SUPER_BONUS_LIMIT_TIME_MARK
                             : place::SELECTINFO_BONUS_LIMIT_TIME_MARK);
    RZLabelAtlas* const count = RZLabelAtlas::create(
        std::to_string(bonus.count), RZLabelAtlas::FONT_TYPE_MAPGAME_BONUSLIMITTIME);
    count->setAnchorPoint({0.5f, 0.5f});
    count->setPosition(pointOf(bonus.isSuper ? place::SELECTINFO_SUPER_BONUS_LIMIT_TIME_COUNT
                                             : place::SELECTINFO_BONUS_LIMIT_TIME_COUNT));
    group->addChild(count, 2);
    return group;
}

// A film turns the old thing into the new one, a moment after the plate has come.
void turn(Node* plate, Node* before, Node* now, const std::string& film, const Point& where,
          const char* mark) {
    constexpr float kPause = 1;
    // With one of the two missing nothing gets hidden, so the other stays in view.
    if (!before || !now) {
        return;
    }
    // Both nodes are on the plate already; until the swap only the old one may be seen.
    now->setVisible(false);
    // The nodes are held as bare pointers, so neither may be taken off the plate on its own before
    // the film has reached its mark.
    const auto swap = [before, now](Node*) {
        before->setVisible(false);
        now->setVisible(true);
    };
    // Runs after this function has returned, hence the copies of film and place. Of the mark only
    // the pointer is copied, so its text must live on; the callers pass literals.
    const auto play = [=] {
        RZSSPlayer* const player = RZSSPlayer::create(film, 1);
        if (player) {
            player->setPosition(where);
            plate->addChild(player, 12);
        }
        // Called with or without a film, since this is the only way to the swap: if it never ran,
        // the old thing would stay and the new one remain hidden.
        playToMark(player, mark, swap, AtEnd::Goes);
    };
    after(plate, kPause, play);
}

void addName(Node* plate, const std::string& name, const Layout& layout) {
    RZSlideText* const line = RZSlideText::create(name, layout);
    // The name ends at the right edge, clear of the boss's face.
    line->setAnchorPoint({1, 0.5f});
    // The middle plus half the width is the right edge: a middle at 150 and a width of 100 put the
    // end of the name at 200.
    line->setPosition(pointOf(layout) + Point{layout.getRect().width / 2, 0});
    line->startInnerScheduler();
    plate->addChild(line, 6);
}

// Finds the picture in three steps: a fixed file for the types in the table, a character's icon
// for CONTENT_TYPE_UNKNOWN, where contentId is the character, and for the rest the thumbnail of
// the limit break item with that id. An item that isn't found gives null, which addDrops leaves
// out.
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
        {Info::CONTENT_TYPE_VINCLA_BOSS_TICKET, "item_t_vincla_coin_001.png"},
        {Info::CONTENT_TYPE_VINCLA_GACHA_TICKET, "item_t_vincla_ticket_001.png"},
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
        if (Node* const icon = iconOf(drop)) {
            icons.push_back(icon);
        }
    }
    // The title waits until there is at least one icon, so no heading stands above nothing.
    if (!icons.empty()) {
        column.addPicture(title.getFilename());
        column.addIcons(icons);
    }
}

void addLastBoss(InfoColumn& column, const BoardArea& area,
                 const std::optional<MstMapGameInformationModel>& info) {
    const BoardBoss* const boss = area.lastBoss();
    // The lap goes into points, stamina and attack alike, so the numbers are those of the voyage
    // the player would start now.
    const int lap = MapGameEventDataManager::getInstance().getLapLevel(area.id());
    column.addPicture(place::ENTER_TITLE_BOSS.getFilename());
    if (!boss) {
        return;
    }
    constexpr float kIconScale = 0.87f;
    Sprite* const plate =
        UtilityForLayout::safeCreateForCCSprite(place::ENTER_TITLE_BOSS_BASE.getFilename());
    // Takes null, so a picture that couldn't be made just leaves its place empty. Places are
    // measured against this small plate and not, as in pointOf, against the one beside the
    // carousel.
    const auto put = [plate](Node* node, const Layout& layout) {
        if (node) {
            node->setPosition(layout.getCenterPoint(plate->getContentSize()));
            plate->addChild(node);
        }
    };
    const auto write = [&put](const std::string& line, const Layout& layout) {
        RZLabelTTF* const label =
            RZLabelTTF::createNormalFont(line, layout.getFontPattern(), layout.getFontColor());
        // Anchored at the left, so that lines of different length begin at the same edge.
        label->setAnchorPoint({0, 0.5f});
        put(label, layout);
    };
    Node* const icon =
        UtilityForCharacter::createNormalCharacterIconSprite(static_cast<int>(boss->characterId));
    if (icon) {
        icon->setScale(kIconScale);
    }
    put(icon, place::ENTER_BOSS_ICON);
    put(UtilityForLayout::safeCreateForCCSprite(place::ENTER_BOSS_POINT_ICON.getFilename()),
        place::ENTER_BOSS_POINT_ICON);
    write(formatText(text::ENTER_BOSS_POINT.get(),
                     BoardNumbers::getPoints(boss->points, lap, area.row.treasurePointCoefficient)),
          place::ENTER_BOSS_POINT);
    // The points come from the boss itself, but stamina and attack from the information row;
    // without that row only the points are written.
    if (info) {
        write(formatText(text::ENTER_BOSS_HP.get(),
                         BoardNumbers::getStamina(info->lastBossStamina, lap,
                                                  area.row.enemyStaminaCoefficient)),
              place::ENTER_BOSS_HP);
        write(formatText(text::ENTER_BOSS_ATTACK.get(),
                         BoardNumbers::getAttack(info->lastBossAttack, lap,
                                                 area.row.enemyAttackCoefficient)),
              place::ENTER_BOSS_ATTACK);
    }
    column.addNode(plate);
}

// The bosses on the way, or the intruder.
void addBosses(InfoColumn& column, const std::vector<BoardBoss>& bosses) {
    std::vector<Node*> icons;
    for (const BoardBoss& boss : bosses) {
        // The last boss has a plate of his own from addLastBoss and would otherwise appear twice.
        // An intruder passes through the same test.
        if (!boss.isLast) {
            icons.push_back(UtilityForCharacter::createNormalCharacterIconSprite(
                static_cast<int>(boss.characterId)));
        }
    }
    // Icons that couldn't be made are removed before the column gets the list.
    std::erase(icons, nullptr);
    column.addIcons(icons);
}

Node* describe(const BoardArea& area, float width) {
    // The row may be missing. The bosses and the intruder come from the area and are still shown;
    // the drops and the last boss's strength are not.
    const auto info = MstMapGameInformationModel::getInformationFromMapGameId(area.id());
    InfoColumn column(width);
    addLastBoss(column, area, info);
    addBosses(column, area.bosses);
    if (area.intruder) {
        column.addPicture(place::ENTER_TITLE_INFO_INTRUSION.getFilename());
        addBosses(column, {*area.intruder});
    }
    if (info) {
        addDrops(column, place::ENTER_TITLE_INFO_01, info->getQuestDropCharacters());
        // Some of the board's finds are a surprise.
        std::vector<Drop> finds = info->getMapDrops();
        // Hidden finds go before the icons are made. If none is left, addDrops omits the heading
        // as well, so nothing hints at them.
        std::erase_if(finds, [](const Drop& find) { return !find.isDisplayed; });
        addDrops(column, place::ENTER_TITLE_INFO_02, finds);
        addDrops(column, place::ENTER_TITLE_INFO_03, info->getQuestDrops());
    }
    return column.build();
}

void askToSetSail(RZNormalScene& screen, const BoardArea& area, const std::function<void()>& go) {
    const int lap = MapGameEventDataManager::getInstance().getLapLevel(area.id());
    screen.popups().show({.title = formatText(text::START_ASK.get(), area.row.name.value()),
                          .rows = {PopupRow::red(lap < kLapToLose ? text::START_ATTENTION_B
                                                                  : text::START_ATTENTION_A)},
                          .buttons = {Popup::yes(go), Popup::no()}});
}

}  // namespace

Node* BoardAreaPopups::createPlate(const BoardArea& area, const PlateChanges& changes) {
    const auto& event = MapGameEventDataManager::getInstance();
    const int lap = event.getLapLevel(area.id());
    // During the unlocking the area already counts as open in BoardAreas, yet is drawn as locked:
    // with the lock, without bonus or new mark. The caller has to build another plate once the
    // chain has fallen.
    const bool isOpen = !changes.isUnlocking && BoardAreas::isOpen(area.id());
    Node* const plate = Node::create();
    plate->setPosition(place::SELECTINFO_LAYER_BASE.getPoint());
    if (const BoardBoss* const boss = area.lastBoss()) {
        constexpr Point kInMask{80, 64};
        constexpr float kScale = 0.8f;
        // Without a masked picture the plate simply has no boss on it.
        if (Node* const masked =
                CCMask::createFromCorner(place::SELECTINFO_BOSS_IMAGE.getFilename(),
                                         UtilityForCharacter::getCharacterSpeechFilename(
                                             static_cast<int>(boss->characterId)),
                                         kInMask, kScale)) {
            masked->setPosition(pointOf(place::SELECTINFO_BOSS_IMAGE));
            plate->addChild(masked);
        }
    }
    const auto bonus = event.getBonusVoyages(area.id());
    // A negative count means that the area has no bonus, and only then may the cleared or new mark
    // appear. A locked area with a bonus shows neither.
    if (bonus.count >= 0) {
        const int old = changes.oldBonus.count;
        if (isOpen) {
            Node* const now = addBonus(plate, bonus);
            const Layout& film = place::SELECTINFO_BONUS_MAP_COUNTDOWN_SSD;
            // BoardAreasScene passes -1 once a change has been shown. With 3 before and 2 now,
            // both signs are built, the 2 is hidden, and the film swaps them.
            if (old >= 0 && old != bonus.count) {
                turn(plate, addBonus(plate, changes.oldBonus), now, film.getFilename(),
                     pointOf(film), "bonus_limit_time_change");
            }
        }
    } else if (BoardAreas::isCleared(area.id())) {
        add(plate, place::SELECTINFO_CLEAR_MARK);
    } else if (isOpen && BoardAreas::isNew(area.id())) {
        add(plate, place::SELECTINFO_NEW_MARK);
    }
    if (lap > 0) {
        addWord(plate, place::SELECTINFO_BONUS);
        Node* const now = addNumber(plate, place::SELECTINFO_BONUS, lap);
        const int old = changes.oldLap;
        // An old lap of 0 stands for no change. From 2 to 3 the film for rising plays, from 3 to 2
        // the one for falling, in both cases where the number stands.
        if (now && old > 0 && old != lap) {
            turn(plate, addNumber(plate, place::SELECTINFO_BONUS, old), now,
                 old < lap ? text::LAP_LEVEL_UP_ANIM.get() : text::LAP_LEVEL_DOWN_ANIM.get(),
                 now->getPosition(), "round_bonus_lv_change");
        }
    }
    if (area.getRollStamina() > 0) {
        addWord(plate, place::SELECTINFO_MAPSTAMINA);
        addNumber(plate, place::SELECTINFO_MAPSTAMINA, area.getRollStamina());
    }
    addName(plate, area.row.name, place::SELECTINFO_AREA_NAME);
    addName(plate, area.row.subName, place::SELECTINFO_AREA_SUBNAME);
    if (!isOpen) {
        // Above the names at 6, so that nothing but a film could cover the lock.
        add(plate, place::SELECTINFO_LOCK, 7);
    }
    return plate;
}

void BoardAreaPopups::showWhatAwaits(RZNormalScene& screen, const BoardArea& area,
                                     const std::function<void()>& go) {
    constexpr float kWidth = 250;
    constexpr float kMostHeight = 256;
    Sprite* const title =
        UtilityForLayout::safeCreateForCCSprite(place::ENTER_TITLE_BASE.getFilename());
    RZSlideText* const name = RZSlideText::create(area.row.name, place::ENTER_AREA_TITLE);
    // The name is centred within the title picture, hence a rectangle that starts at zero and has
    // the picture's size.
    name->setRectCenter({{}, title->getContentSize()}, place::ENTER_AREA_TITLE);
    name->startInnerScheduler();
    title->addChild(name);
    // The button's function runs long after this one has returned, so it holds copies of the area
    // and of go. The screen is held by reference and must outlive the popup.
    screen.popups().show(
        {.rows = {0, title, PopupRow::scrolled(describe(area, kWidth), kMostHeight)},
         .width = 300,
         .buttons = {{text::ENTER_BTN_IN, [&screen, area, go] { askToSetSail(screen, area, go); }},
                     {.label = text::ENTER_BTN_CANCEL, .isBack = true}}});
}
