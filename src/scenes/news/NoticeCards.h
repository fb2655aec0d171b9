#pragma once

#include <functional>
#include <vector>

#include "data/news/NoticeEntries.h"
#include "scenes/news/CharacterCard.h"
#include "ui/layout/steering_information.h"
#include "ui/richtext/RZTextArea.h"

class InfoColumn;
class RZNormalScene;

// Makes the entries of news pages: each a framed column of pictures, texts and characters.
class NoticeCards {
public:
    static constexpr float WIDTH = 310;
    struct Look {
        float pictureScale = 1;
        // The layout of texts; "ground" is what they stand on where nothing else is said.
        const rzlayout::Layout& text = rzlayout::steering_information::INFORMATION_DESCRIPTION;
        float textWidth = 280;
        NewsGround ground{"campaign_content_bg.png", {0, 5, 295, 88}, {15, 12}};
    };

    // Without "editCrews" there is no button to the player's crews.
    NoticeCards(RZNormalScene& screen, Look look, std::function<void()> editCrews = {})
        : m_screen(screen), m_look(std::move(look)), m_editCrews(std::move(editCrews)) {}

    engine::Node* create(const NoticeEntry& entry);
    // The entry of the board game's event, with its reward.
    engine::Node* createForBoardGame(const NoticeEntry& entry);
    // Characters with a bonus, below the text that says why.
    void addBoost(InfoColumn& column, const NoticeEntry::Boost& boost, const std::string& text,
                  const NewsGround& ground);
    void addText(InfoColumn& column, const std::string& text) {
        addText(column, text, m_look.ground);
    }
    void addText(InfoColumn& column, const std::string& text, const NewsGround& ground);
    // A tap on the card opens all about the character.
    void addCharacter(InfoColumn& column, CharacterCard card);

    // The link that a text has at a place on the screen; null for none.
    const TextAreaImageObject* findLink(const engine::Point& inWorld) const;

private:
    void addTitle(InfoColumn& column, const std::string& title,
                  const char* band = "steeringInformation_bg_titlebace.png") const;
    // What opens the screen with all about a character.
    std::function<void()> opening(int64_t characterId);
    void addStep(InfoColumn& column, const NoticeEntry::Step& step);

    RZNormalScene& m_screen;
    const Look m_look;
    const std::function<void()> m_editCrews;
    std::vector<engine::Ref<RZTextArea>> m_texts;
};
