/*
 * Puts together a card from a background, a cropped picture of the character, a plate of texts, a
 * ribbon and a button. createSuperEvolutionCard loads the character and decides between a low and
 * a tall card; the helpers get the difference in height as "raise" and shift their parts by it.
 * The texts of the plate are gathered in a Texts object first, because they can be set in step
 * only when the whole set is known.
 */
#include "scenes/news/SuperEvolutionCard.h"

#include <algorithm>
#include <vector>

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterDataFactory.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "engine/Sprite.h"
#include "scenes/news/CharacterCard.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/layout/steering_information.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::steering_information;
using engine::Node;
using engine::Point;
using engine::Size;
using engine::Sprite;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;

namespace {

// The middle of his picture, as much of it as fills the card.
Node* createFigure(int characterId) {
    constexpr Size kCard{234, 266};
    Sprite* const figure = UtilityForCharacter::createCroppingCharacterEntireSprite(characterId);
    const Size whole = figure->getContentSize();
    // A picture without size is left as it is, as the ratios below would divide by zero.
    if (whole.width > 0 && whole.height > 0) {
        // The larger ratio fills the card both ways and cuts off what is too much. A picture of
        // 468 by 1064 gives max(0.5, 0.25) = 0.5, so the part is 468 by 532 and begins at x 0 and
        // y 266.
        const float scale = std::max(kCard.width / whole.width, kCard.height / whole.height);
        const Size part = kCard * (1 / scale);
        figure->setTextureRect({(whole.width - part.width) / 2, (whole.height - part.height) / 2,
                                part.width, part.height});
        // The rectangle above is in the picture's own measure; the scale then brings it to 234 by
        // 266.
        figure->setScale(scale);
    }
    return figure;
}

// The texts of a plate, which slide in step when they are too long.
class Texts {
public:
    // Serves while one plate is being filled. The texts become children of the plate, and the list
    // holds plain pointers to them.
    explicit Texts(Node& plate) : m_plate(plate) {}

    // Empty words add nothing, so callers needn't ask. An anchor of 0 lets the text begin at the
    // place, 0.5 centres it there.
    void add(const std::string& words, const Layout& layout, const Point& place, float anchor = 0) {
        if (!words.empty()) {
            m_texts.push_back(RZSlideText::create(words, layout));
            addChildAt(&m_plate, m_texts.back(), place, {anchor, 0});
        }
    }
    void start() const {
        // Sets the texts added so far in step before the first one starts, so start has to come
        // after the last add.
        RZSlideText::syncSequenceFrame(m_texts);
        for (RZSlideText* const text : m_texts) {
            text->startInnerScheduler();
        }
    }

private:
    Node& m_plate;
    std::vector<RZSlideText*> m_texts;
};

// Shows who he was before: an icon with one or two lines beside it. When the master data lack the
// former character, the plate goes without this part.
void addFormer(Node& plate, Texts& texts, int characterId, float raise) {
    constexpr float kScale = 0.75f;
    constexpr Point kIcon{49, 47};
    constexpr float kNames = 74.5f;
    const int id = MstEvolutionModel::getBeforeCharacterId(characterId);
    const auto former = CharacterDataFactory::createLiteCharacterDataFromMasterData(id);
    if (!former) {
        return;
    }
    Node* const icon = UtilityForCharacter::createNormalCharacterIconSprite(id);
    icon->setScale(kScale);
    // Icon and names are raised by the same amount and so stay beside each other.
    addChildAt(&plate, icon, kIcon + Point{0, raise});
    const auto add = [&](const std::string& words, const Layout& layout) {
        // The layout supplies the height alone; the left edge is the same for both lines.
        texts.add(words, layout, {kNames, layout.getPoint().y + raise});
    };
    // Without a sub name the name takes the layout made for a single line.
    add(former->name, former->subName.empty() ? SUPER_EVOLUTION_CHARACTER_BEFORE_NAME_ONE_LINE
                                              : SUPER_EVOLUTION_CHARACTER_BEFORE_NAME);
    add(former->subName, SUPER_EVOLUTION_CHARACTER_BEFORE_SUB_NAME);
}

// "raise" is how much higher the card of a character with a member skill is.
void fillPlate(Node& plate, const CharacterDataDetail& character, float raise) {
    constexpr float kMemberSkill = 40;
    constexpr float kFormer = 4;
    constexpr float kStars = 13;
    const float middle = plate.getContentSize().width / 2;
    const bool hasSubName = !character.subName.empty();
    Texts texts(plate);
    // Names are centred on the plate and take only their height from the layout, while the lines
    // of addLine keep both coordinates.
    const auto addName = [&](const std::string& name, const Layout& layout) {
        texts.add(name, layout, {middle, layout.getPoint().y + raise}, 0.5f);
    };
    const auto addLine = [&](const std::string& words, const Layout& layout, float up) {
        texts.add(words, layout, layout.getPoint() + Point{0, up});
    };
    const auto addSkill = [&](const std::optional<SkillInfo>& skill, const Layout& name,
                              const Layout& description) {
        // An absent skill leaves its place on the plate empty; nothing moves up to fill it.
        if (skill) {
            addLine(skill->name + skill->subName, name, raise);
            addLine(skill->description, description, raise);
        }
    };
    // The stars stand 13 above the line of the sub name, or 9 when there is none. On a tall card,
    // where raise is 42, that makes 55 or 51 above the point of the layout.
    addChildAt(&plate, createStars(character.rarity, character.isRarityPlus),
               {middle, SUPER_EVOLUTION_CHARACTER_SUB_NAME.getPoint().y + raise +
                            (hasSubName ? kStars : kStars - 4)},
               {0.5f, 0});
    addName(character.name,
            hasSubName ? SUPER_EVOLUTION_CHARACTER_NAME : SUPER_EVOLUTION_CHARACTER_NAME_ONE_LINE);
    addName(character.subName, SUPER_EVOLUTION_CHARACTER_SUB_NAME);
    addSkill(character.ability, SUPER_EVOLUTION_CHARACTER_SKILL_NAME_TEXT,
             SUPER_EVOLUTION_CHARACTER_SKILL_DESCRIPTION_TEXT);
    addSkill(character.leaderSkill, SUPER_EVOLUTION_CHARACTER_LEADER_SKILL_NAME_TEXT,
             SUPER_EVOLUTION_CHARACTER_LEADER_SKILL_DESCRIPTION_TEXT);
    // Of the member skill the description is shown without its name. It has a shift of its own,
    // 40, and the former character below moves by just 4 instead of the full raise.
    if (character.firstMemberSkill) {
        addLine(character.firstMemberSkill->description,
                SUPER_EVOLUTION_CHARACTER_MEMBER_SKILL_DESCRIPTION_TEXT, kMemberSkill);
    }
    addFormer(plate, texts, character.characterId, character.firstMemberSkill ? kFormer : 0);
    // Comes last, when the former character's names are in the list too.
    texts.start();
}

// The item itself is blank; what is seen is the player laid on it, whose file is named by the same
// layout.
RZMenuItemSprite* createButton(const std::function<void()>& tapped) {
    constexpr Point kSign{25, 35};
    RZMenuItemSprite* const button = UtilityForLayout::createBlankRZMenuItemFromRZLayout(
        SUPER_EVOLUTION_CHARACTER_INFORMATION_BUTTON);
    addChildAt(button,
               UtilityForLayout::safeCreateForSSPlayer(
                   SUPER_EVOLUTION_CHARACTER_INFORMATION_BUTTON.getFilename()),
               kSign);
    button->setCallback(tapped);
    return button;
}

}  // namespace

Node* createSuperEvolutionCard(int characterId, std::function<void()> tapped, int touchPriority) {
    constexpr Point kFigure{142, 171.5f};
    constexpr Point kRibbon{62, 296};
    constexpr Point kButton{40, 229};
    constexpr float kMemberSkill = 42;
    const auto character = CharacterDataFactory::createCharacterDataFromMasterData(characterId);
    if (!character) {
        return nullptr;
    }
    // One flag picks both the pictures and the shift. They belong together: with the tall pictures
    // and no shift the parts would stand 42 too low.
    const bool isTall = character->firstMemberSkill.has_value();
    const char* const ending = isTall ? "_02.png" : "_01.png";
    const Point raise{0, isTall ? kMemberSkill : 0};
    Sprite* const card = UtilityForLayout::safeCreateForCCSprite(
        std::string("super_evolution_chara_info_bg") + ending);
    addChildAt(card, createFigure(characterId), kFigure + raise);
    // The plate moves by half, 42 * 0.5 = 21. A plate placed by its middle and 42 higher than the
    // other thereby keeps its lower edge.
    Sprite* const plate =
        addPicture(*card, std::string("super_evolution_chara_info_data") + ending,
                   SUPER_EVOLUTION_CHARACTER_INFO_BASE_1.getPoint() + raise * 0.5f);
    // Places inside the plate are counted from the plate itself, so the full shift applies here
    // again.
    fillPlate(*plate, *character, raise.y);
    addPicture(*card, "super_evolution_chara_info_title.png", kRibbon + raise);
    RZMenuItemSprite* const button = createButton(tapped);
    button->setPosition(kButton + raise);
    // The order of 1 keeps the button above the figure, the plate and the ribbon.
    card->addChild(packageListButtons({button}, touchPriority), 1);
    return card;
}
