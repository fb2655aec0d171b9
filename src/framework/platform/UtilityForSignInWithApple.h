/*
 * Reports that signing in with Apple isn't offered: allowSignInWithApple() says so beforehand, and
 * signIn() answers with an error.
 */
#pragma once

#include <functional>
#include <string>

struct CertificationData {
    std::string identityToken;
};

// The other platform's own sign-in; here every attempt fails at once.
class UtilityForSignInWithApple {
public:
    static bool allowSignInWithApple() { return false; }
    static void signIn(const std::function<void(CertificationData&&)>& onSuccess,
                       const std::function<void(int code, const char* message)>& onError) {
        constexpr int kNotOffered = -645262926;
        // Called before signIn() returns, and onSuccess is left unused. The message tells
        // developers to check allowSignInWithApple() first.
        onError(
            kNotOffered,
            "この端末に対応するsignIn()の実装は存在しません。 "
            "実装を追加するか、allowSignInWithApple()を利用してsignIn()を実行させないで下さい。");
    }
};
