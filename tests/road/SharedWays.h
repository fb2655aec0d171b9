#pragma once

#include <algorithm>
#include <array>
#include <atomic>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What several processes share who explore the game together: the ways that somebody has found and
// nobody has gone yet, first come first served, and marks of what was done. Made before they are.
class SharedWays {
public:
    // The names of the buttons from the home screen on.
    using Way = std::vector<std::string>;

    static SharedWays& create();

    // False when there is no room left.
    bool add(const Way& way);
    // The next one; nobody has it then but that explorer, who says when he is through.
    std::optional<Way> take(int explorer);
    void end(int explorer);
    // What he does now, to be told if he ends by it.
    void note(int explorer, const std::string& doing);
    // He is gone; somebody else goes on with what he had. Answers his last note.
    std::string takeOver(int explorer);
    bool isOver() const { return m_open == 0; }
    int getCount() const { return std::min(kWays, m_added.load()); }
    Way get(int index) const;

    // How often it was marked before.
    int mark(std::string_view what) { return find(what)++; }
    int getMarks(std::string_view what) { return find(what); }

    std::atomic<int> faults = 0;

private:
    static constexpr int kExplorers = 16;
    static constexpr int kWays = 8192;
    static constexpr int kMarks = 1 << 18;
    struct Entry {
        std::atomic<bool> isReady;
        char text[2000];
    };
    struct Explorer {
        int way;
        char doing[2000];
    };
    struct Mark {
        std::atomic<size_t> what;
        std::atomic<int> times;
    };

    std::atomic<int>& find(std::string_view mark);

    std::atomic<int> m_added = 0;
    std::atomic<int> m_taken = 0;
    // Those that nobody is through with.
    std::atomic<int> m_open = 0;
    std::array<Explorer, kExplorers> m_explorers;
    std::array<Entry, kWays> m_ways;
    std::array<Mark, kMarks> m_marks;
};
