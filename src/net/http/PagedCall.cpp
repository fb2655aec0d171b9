/*
 * Downloads a list page by page and stores it in small steps. The first reply tells how many pages
 * there are; fetch() asks for them, take() keeps the replies and goOn() decides what follows. Only
 * when the last page is there does storeSome() pass the entries to the ListStore, in the order of
 * the pages and not of their arrival. One shared Download holds all of this state between the
 * callbacks.
 */
#include "net/http/PagedCall.h"

#include <algorithm>

#include "framework/json/ServerObject.h"

namespace {

// Far beyond any list; the number comes from outside.
constexpr int kMostPages = 1000;
// The time after which storeSome() breaks off and asks to be called again.
constexpr int64_t kMicrosecondsPerStep = 1'500;

class Download : public std::enable_shared_from_this<Download> {
public:
    Download(RZHttpAgent& agent, const PagedCall& call, ListStore store, AsyncCallback done)
        : m_agent(agent), m_call(call), m_store(std::move(store)), m_done(std::move(done)) {}

    void fetch(size_t page) {
        // The callbacks share the ownership, so the download lives as long as one of its requests
        // holds them.
        const auto self = shared_from_this();
        ServerCall call{.path = m_call.path,
                        .batchTag = m_call.batchTag,
                        .errorHandling = m_call.errorHandling,
                        .statusHandling = m_call.statusHandling,
                        .store = [self] { return self->storeSome(); },
                        .judge = m_call.judge};
        if (m_call.body) {
            call.body = m_call.body(page);
        } else {
            // "list" becomes "list?page=2", and "list?sort=1" becomes "list?sort=1&page=2".
            call.path += (call.path.find('?') == std::string::npos ? "?page=" : "&page=") +
                         std::to_string(page);
        }
        callServer(
            m_agent, call, [self, page](const JsonTree& reply) { self->take(page, reply); },
            [self, page](RZHttpAgent&, ASYNC_RESULT result) { self->goOn(page, result); });
    }

private:
    void take(size_t page, const JsonTree& reply) {
        if (page == 1) {
            const int64_t total = ServerObject(reply).integer(m_call.countName);
            // A total of 0 still leaves room for the page that has just come, and one of 2500 is
            // cut to 1000.
            m_pages.resize(std::clamp<int64_t>(total, 1, kMostPages));
        }
        // The first page has to be taken before any other, as it makes the room for them.
        m_pages[page - 1] = reply;
        ++m_taken;
    }

    // Whether there is more.
    bool storeSome() {
        if (m_taken < m_pages.size()) {
            return false;
        }
        // Without its list a reply tells nothing; the old rows stay, and count as out of date.
        if (!m_hasBegun && !std::ranges::all_of(m_pages, [this](const JsonTree& page) {
                return YAJL_IS_ARRAY(ServerObject(page).member(m_call.listName));
            })) {
            return false;
        }
        const int64_t end = Clock::runningMicroseconds() + kMicrosecondsPerStep;
        // Later steps skip the check above and this call, and go on at m_page and m_entry.
        if (!std::exchange(m_hasBegun, true)) {
            m_store.begin();
        }
        for (; m_page < m_pages.size(); ++m_page, m_entry = 0) {
            const auto entries = ServerObject(m_pages[m_page]).items(m_call.listName);
            while (m_entry < entries.size()) {
                m_store.add(entries[m_entry++]);
                // The time is looked at after an entry is stored, so each step that has entries
                // left gets on by at least one.
                if (Clock::runningMicroseconds() >= end) {
                    return true;
                }
            }
        }
        m_store.end(m_pages);
        return false;
    }

    void goOn(size_t page, ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS || m_taken == m_pages.size()) {
            // Pages of a batch report one by one, also after a failure. The exchange empties
            // m_done, so the caller hears of the first end only.
            if (const AsyncCallback done = std::exchange(m_done, {})) {
                done(m_agent, result);
            }
        } else if (m_call.batchTag == 0) {
            fetch(page + 1);
        } else if (page == 1) {
            // All other pages of the batch are asked for after the first; when they report in
            // turn, nothing is left to fetch.
            for (size_t next = 2; next <= m_pages.size(); ++next) {
                fetch(next);
            }
        }
    }

    RZHttpAgent& m_agent;
    const PagedCall m_call;
    const ListStore m_store;
    AsyncCallback m_done;
    std::vector<JsonTree> m_pages;
    size_t m_taken = 0;
    // What is stored next.
    bool m_hasBegun = false;
    size_t m_page = 0;
    size_t m_entry = 0;
};

}  // namespace

void callPages(RZHttpAgent& agent, const PagedCall& call, ListStore store, AsyncCallback done) {
    if (call.batchTag == 0) {
        done = inOneBracket(agent, std::move(done));
    }
    std::make_shared<Download>(agent, call, std::move(store), std::move(done))->fetch(1);
}
