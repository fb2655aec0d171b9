#pragma once

#include <functional>

#include "data/character/CharacterDataDetail.h"
#include "engine/Node.h"

class RZManaSprite;
class RZSSPlayer;
namespace engine {
class Sprite;
}

// The whole figure of a character, his movies and his voice.
class CharacterFigure : public engine::Node {
public:
    static CharacterFigure* create(const CharacterDataDetail& character);
    // Whose picture that is: books show whom they are for.
    static int getPictureId(const CharacterDataDetail& character);
    bool init(const CharacterDataDetail& character);
    using Node::init;

    // Both do nothing without a movie. He speaks at its end.
    void playMotion();
    // In the illustration that the player has chosen.
    void playImmersive();
    bool isPlaying() const { return m_movie != nullptr; }
    // Shows the figure at once.
    void endMovie();
    void playVoice() const;
    // A movie stops, too.
    void setSeen(bool isSeen);
    void pauseMovie(bool isPaused);

    // Of illustrations with others: where it stands among them, and whose they are.
    struct Place {
        int index = 0;
        int count = 0;
    };
    Place getIllustPlace() const;
    Place showNextIllust();
    std::string getIllustMovieFile() const;
    const std::string& getCopyrightFile() const { return m_copyrightFile; }

    void update(float dt) override;

private:
    int64_t chosenIllust() const;
    void addFigure();
    void play(const std::string& file, bool keepsFigure);
    void showFigure(bool isShown);

    CharacterDataDetail m_character;
    int m_pictureId = 0;
    std::string m_copyrightFile;
    // Children: one of the first two, and others for a while.
    RZSSPlayer* m_painted = nullptr;
    engine::Sprite* m_still = nullptr;
    RZManaSprite* m_movie = nullptr;
    engine::Node* m_copyright = nullptr;
};
