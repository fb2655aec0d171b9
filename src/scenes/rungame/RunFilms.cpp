/*
 * Sets up films that advance only when the caller steps them: they are paused and hidden at
 * creation, shown by beginRunFilm() and moved by moveRunFilm(), and these functions accept null.
 */
#include "scenes/rungame/RunFilms.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/elements/Parts.h"

RZSSPlayer* addRunFilm(engine::Node& parent, const std::string& file, int loop, int depth) {
    RZSSPlayer* const film = file.empty() ? nullptr : RZSSPlayer::create(file, loop);
    if (film) {
        film->pause();
        film->setVisible(false);
        parent.addChild(film, depth);
    }
    return film;
}

void beginRunFilm(RZSSPlayer* film) {
    if (film) {
        film->stop();
        film->setVisible(true);
    }
}

void hideRunFilm(RZSSPlayer* film) {
    if (film) {
        film->setVisible(false);
    }
}

void moveRunFilm(RZSSPlayer* film) {
    // A hidden film isn't stepped, so callers can pass all their films here without knowing which
    // one is running.
    if (film && film->isVisible()) {
        film->next();
    }
}

void keepDigits(engine::Node& parent, const char* format) {
    for (int digit = 0; digit <= 9; ++digit) {
        addPicture(parent, formatText(format, digit), {}, 0)->setVisible(false);
    }
}
