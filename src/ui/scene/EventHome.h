#pragma once

#include <concepts>
#include <functional>
#include <vector>

#include "net/http/ServerCall.h"
#include "ui/frame/FooterMarks.h"
#include "ui/scene/RZNormalScene.h"

// The screen from which an event is played: open(), fetch() and greet() in turn. Only when the
// player has been told all that has happened he is free.
class EventHome : public RZNormalScene {
protected:
    // A function, or the member of what there is only one of: &ArenaDecks::fetchIfUnknown.
    struct Request {
        template <std::invocable<RZHttpAgent&, AsyncCallback> Function>
        Request(Function function) : ask(std::move(function)) {}
        template <class Owner>
        Request(void (Owner::*member)(RZHttpAgent&, AsyncCallback))
            : ask([member](RZHttpAgent& agent, AsyncCallback done) {
                  (Owner::getInstance().*member)(agent, std::move(done));
              }) {}

        std::function<void(RZHttpAgent&, AsyncCallback)> ask;
    };
    using Then = std::function<void()>;
    // Calls at once when there is nothing to tell.
    using Greeting = std::function<void(Then then)>;

    // Out of black, with a footer that sleeps.
    void open(FOOTER_MENU_KEY section = FOOTER_MENU_NONE);
    // One after the other. Important news is read in between; any other failure gives up.
    void fetch(std::vector<Request> requests, Then then);
    // One after the other; then he is let go.
    void greet(std::vector<Greeting> greetings);
    virtual void letGo();
    // Where he goes when there is nothing to be played.
    virtual void giveUp() { goHome(); }

    bool isFree() const { return m_isFree; }
    // For buttons, with the sound of a tap.
    std::function<void()> whenFree(std::function<void()> act);

private:
    void fetchNext();

    std::vector<Request> m_missing;
    Then m_fetched;
    bool m_isFree = false;
};
