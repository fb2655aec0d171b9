#pragma once

#include <optional>
#include <string>
#include <string_view>

// One sign-in at another service, from its beginning to its one result. It happens in the phone's
// browser, and anybody can open the address by which that returns: only what was begun here counts.
class SignIn {
public:
    enum class Purpose { Link = 1, Move = 2 };

    // Forgets what was under way.
    void begin(int service, Purpose purpose);
    // For the browser; from now on a result counts. Only to link an account there is a token.
    std::string openAddress(const std::string& token);

    struct Result {
        int code = 0;  // 200 for a success
        std::string token;
        std::string account;  // what the service calls the player
        int service = 0;
    };
    // Nothing for a result that nobody began, or that can't be one.
    std::optional<Result> take(std::string_view code, int operation, std::string_view token,
                               std::string_view account);

private:
    int m_service = 0;
    Purpose m_purpose = Purpose::Link;
    bool m_isOpen = false;
};
