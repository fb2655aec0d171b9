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
    // Whose picture is shown: books show the character whom they are for.
    static int getPictureId(const CharacterDataDetail& character);
    bool init(const CharacterDataDetail& character);
    using Node::init;

    // These two do nothing without a movie. The character speaks at its end.
    void playMotion();
    // The movie of the illustration that the player has chosen.
    void playImmersive();
    bool isPlaying() const { return m_movie != nullptr; }
    // Ends the movie and shows the figure at once.
    void endMovie();
    void playVoice() const;
    // Pauses his movie as well while he is hidden.
    void setSeen(bool isSeen);
    void pauseMovie(bool isPaused);

    // Which of his illustrations with other characters is shown, and how many there are.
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
    void addFigure();
    void play(const std::string& file, bool keepsFigure);
    void showFigure(bool isShown);

    CharacterDataDetail m_character;
    int m_pictureId = 0;
    std::string m_copyrightFile;
    // Children: either of the first two; movie and copyright only at times.
    RZSSPlayer* m_painted = nullptr;
    engine::Sprite* m_still = nullptr;
    RZManaSprite* m_movie = nullptr;
    engine::Node* m_copyright = nullptr;
};
