/*
 * Answers requests from text files instead of code. fixedAnswers() reads the .txt files of the
 * folder once, and addFixedAnswers() registers a handler for each answer with the world. When a
 * request comes, carryOut() first applies the changes to the player's figures, then fills the
 * names after "$" into the reply and parses the result as JSON. The reply therefore shows the
 * figures as they are after the changes.
 */
#include "sample/server/FixedAnswers.h"

#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "framework/core/Clock.h"
#include "sample/server/Dates.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr const char* kFolder = "sample/server/endpoints";

FixedAnswer readHead(const std::string& line) {
    std::istringstream stream(line);
    FixedAnswer answer;
    std::string path;
    stream >> answer.head >> path;
    // Exactly one space joins the two, however many the file has between them.
    answer.head += " " + path;
    std::getline(stream >> std::ws, answer.reply);
    return answer;
}

void read(const std::filesystem::path& file, std::vector<FixedAnswer>& answers) {
    std::ifstream stream(file);
    for (std::string line; std::getline(stream, line);) {
        const size_t text = line.find_first_not_of(' ');
        if (text == std::string::npos || line[text] == '#') {
            continue;
        }
        if (text == 0) {
            answers.push_back(readHead(line));
        } else if (FixedAnswer& last = answers.back();
                   std::string("{\"}]").find(line[text]) != std::string::npos) {
            // Pieces of a reply are joined without their indentation and without a line break, so
            // a JSON text may be spread over several lines.
            last.reply += line.substr(text);
        } else {
            std::istringstream words(line);
            FixedAnswer::Change change;
            words >> change.figure >> change.operation >> change.value;
            last.changes.push_back(change);
        }
    }
}

// "$user" stands for the player's figures, "$user.level" for one of them, and so on.
std::string fillIn(const std::string& text, Player& player, const Request& request) {
    std::string filled;
    size_t from = 0;
    for (size_t at; (at = text.find('$', from)) != std::string::npos;) {
        filled.append(text, from, at - from);
        // A name ends at the first other character. In {"level":$user.level} the "$" is at 9 and
        // the brace at 20, which leaves the ten characters "user.level". Without such a character
        // the search gives npos, which the next line turns into the end of the text.
        from = text.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_.", at + 1);
        from = std::min(from, text.size());
        const std::string name = text.substr(at + 1, from - at - 1);
        if (name == "user") {
            filled += player.figures.dump();
        } else if (name.starts_with("user.")) {
            // Written as JSON: a text brings its own quotes, and a missing figure becomes null.
            // The address and the dates below come bare, so the file has to put quotes around
            // them.
            filled += player.figures.value(name.substr(5), Json()).dump();
        } else if (name == "ships") {
            filled += player.ships.dump();
        } else if (name == "address") {
            filled += request.server;
        } else if (name == "transaction") {
            // Each mention draws a new number, also within one reply.
            filled += std::to_string(player.world.newTransaction());
        } else if (name == "now") {
            filled += std::to_string(Clock::wallSeconds());
        } else if (name == "clock") {
            filled += dateText(Clock::wallSeconds());
        } else if (name == "lately") {
            filled += dateText(Clock::wallSeconds() - kHour);
        } else {
            throw std::runtime_error("the fixed answers know no $" + name);
        }
    }
    return filled.append(text, from);
}

Json valueOf(const std::string& text, const Player& player, const Request& request) {
    if (text == "now") {
        return Clock::wallSeconds();
    }
    if (text.starts_with("body.")) {
        // A missing member gives null, for which carryOut() skips the change.
        return request.body.value(text.substr(5), Json());
    }
    const auto figure = player.figures.find(text);
    // A figure's name goes before JSON. "1" is normally no figure and so becomes the number; a
    // word that is neither makes the parser throw.
    return figure == player.figures.end() ? Json::parse(text) : *figure;
}

}  // namespace

Json FixedAnswer::carryOut(Player& player, const Request& request) const {
    // In the order of the file, so a later change sees what an earlier one has done to a figure it
    // names.
    for (const Change& change : changes) {
        const Json value = valueOf(change.value, player, request);
        // A test may leave the body out.
        if (value.is_null()) {
            continue;
        }
        switch (change.operation) {
        case '+': player.gain(change.figure, value); break;
        case '-': player.pay(change.figure, value); break;
        default: player.figures[change.figure] = value; break;
        }
    }
    // "-" answers with null, while an endpoint without any reply answers with an empty object.
    if (reply == "-") {
        return nullptr;
    }
    return reply.empty() ? Json::object() : Json::parse(fillIn(reply, player, request));
}

const std::vector<FixedAnswer>& fixedAnswers() {
    // Filled once and constant afterwards, so references to its elements stay valid. The handlers
    // of addFixedAnswers() rely on that, as they capture their answer by reference.
    static const std::vector<FixedAnswer> all = [] {
        std::vector<FixedAnswer> answers;
        for (const auto& file : std::filesystem::directory_iterator(kFolder)) {
            if (file.path().extension() == ".txt") {
                read(file, answers);
            }
        }
        return answers;
    }();
    return all;
}

void addFixedAnswers(World& world) {
    for (const FixedAnswer& answer : fixedAnswers()) {
        const auto handler = [&answer](Player& player, const Request& request) {
            return answer.carryOut(player, request);
        };
        if (answer.changes.empty()) {
            world.requests.addForEachTime(answer.head, handler);
        } else {
            world.requests.add(answer.head, handler);
        }
    }
}

}  // namespace sample
