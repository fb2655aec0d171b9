#include "scenes/home/DeckEditCharacterSelectScene.h"

#include <algorithm>

#include "sound/SoundManager.h"
#include "text/mypage.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/UtilityForCharacter.h"

using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventArgs;

namespace {

constexpr unsigned kColumns = 5;
constexpr engine::Size kCell{62, 62};
// Between the title and the footer.
const engine::Rect kListArea{5, 64, 310, 312};

}  // namespace

void DeckEditCharacterSelectScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setEnabled(false);
    setSceneTitleWithBackButton(rzresource::mypage::HOME_EDIT_SCENE_TITLE, false);
    startFade();
    m_places = getHomePlaces();
    m_isBackKeyEnabled = true;
    CharacterBox::waitUntilLoaded({this, &DeckEditCharacterSelectScene::addList});
}

void DeckEditCharacterSelectScene::addList() {
    m_characters = CharacterBox::all();
    const bool isFilled = m_places[m_place] != 0;
    if (isFilled) {
        m_characters.insert(m_characters.begin(), nullptr);
    }
    const unsigned holders =
        (static_cast<unsigned>(kListArea.height / kCell.height) + 3) * kColumns;
    WNVirtualListView* list =
        WNVirtualListView::create({kListArea.width, kListArea.height}, holders,
                                  {.direction = WNScrollView::VERTICAL,
                                   .itemCount = static_cast<unsigned>(m_characters.size()),
                                   .itemSize = kCell,
                                   .columnCount = kColumns},
                                  this);
    list->setPosition({kListArea.x, kListArea.y});
    getBaseLayer()->addChild(list);
    list->start();
}

const CharacterDataLite* DeckEditCharacterSelectScene::characterAt(int index) const {
    return m_characters.at(index).get();
}

bool DeckEditCharacterSelectScene::isPlaced(const CharacterDataLite& character) const {
    return std::ranges::find(m_places, character.userCharacterId) != m_places.end();
}

void DeckEditCharacterSelectScene::reuquestedShowItem(WNVirtualListView*, unsigned index,
                                                      engine::Node* holder) {
    holder->removeAllChildren();
    const LiteCharacterList::value_type& character = m_characters.at(index);
    RZCharacterIconSprite* icon =
        character ? RZCharacterIconSprite::createNormalSizeWithLazyLoad(character)
                  : UtilityForCharacter::createNormalCharacterCleanIconSprite();
    if (!icon) {
        return;
    }
    icon->setPosition({kCell.width / 2, kCell.height / 2});
    holder->addChild(icon);
    if (character) {
        icon->lazyLoad();
        icon->setFavorite(character->isFavorite());
        if (isPlaced(*character)) {
            icon->used();
        } else if (character->belongsToExceptionalGroup()) {
            icon->blackOutCantEvolution();
        }
    }
}

void DeckEditCharacterSelectScene::itemTouchSelected(WNVirtualListView*,
                                                     WNVirtualListViewEventArgs* args) {
    const CharacterDataLite* character = characterAt(args->itemIndex);
    SoundManager::playTapSE();
    if (!character) {
        decide(0);
    } else if (!isPlaced(*character) && !character->belongsToExceptionalGroup()) {
        decide(character->userCharacterId);
    }
}

void DeckEditCharacterSelectScene::decide(uint64_t userCharacterId) {
    if (std::exchange(m_isDeciding, true)) {
        return;
    }
    HomePlaces places = m_places;
    places[m_place] = userCharacterId;
    // What could not be saved is unchanged on the home screen.
    askServer(
        this, [&](RZHttpAgent& agent, auto done) { saveHomePlaces(agent, places, done); },
        [this](ASYNC_RESULT) { leave(); });
}

void DeckEditCharacterSelectScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}

void DeckEditCharacterSelectScene::leave() {
    replaceScene(ScreenEntries::home.create(ScreenEntries::CREATE_FROM_CHARACTER_CHANGE));
}
