/*
 * Takes an event screen through its opening: a list of requests, then a list of greetings, each
 * worked off one entry at a time through callbacks. The footer sleeps from open() until letGo()
 * wakes it, and a tap on a button made by whenFree() does nothing until then.
 */
#include "ui/scene/EventHome.h"

#include <utility>

#include "sound/SoundManager.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"

void EventHome::open(FOOTER_MENU_KEY section) {
    startFade();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setEnabled(false);
    getCommonMenu()->getFooter().setSection(section);
}

void EventHome::fetch(std::vector<Request> requests, Then then) {
    m_missing = std::move(requests);
    m_fetched = std::move(then);
    fetchNext();
}

void EventHome::fetchNext() {
    if (m_missing.empty()) {
        // Emptied before it is called, so the continuation may itself start another fetch().
        std::exchange(m_fetched, {})();
        return;
    }
    const Request next = m_missing.front();  // it may answer at once
    askServer(this, next.ask, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            // Only a success takes the request off the list; one that important news held up is
            // asked again when fetchNext() resumes.
            m_missing.erase(m_missing.begin());
            fetchNext();
        } else if (!readNewsFirst(*this, result, {this, &EventHome::fetchNext})) {
            giveUp();
        }
    });
}

void EventHome::greet(std::vector<Greeting> greetings) {
    if (greetings.empty()) {
        letGo();
        return;
    }
    const Greeting next = std::move(greetings.front());
    greetings.erase(greetings.begin());
    next([this, rest = std::move(greetings)] { greet(rest); });
}

void EventHome::letGo() {
    m_isFree = true;
    m_isBackKeyEnabled = true;
    getCommonMenu()->getFooter().setEnabled(true);
    getCommonMenu()->setDayChangeChecked(true);
}

std::function<void()> EventHome::whenFree(std::function<void()> act) {
    return [this, act = std::move(act)] {
        if (m_isFree && !isBusy()) {
            SoundManager::playTapSE();
            act();
        }
    };
}
