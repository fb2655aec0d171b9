/*
 * Offers a getter, a setter and a removal for the sign-in kind and for each of three tokens.
 * Removal stores the value that also stands for no record, so callers cannot tell removed from
 * never set.
 */
#pragma once

#include <string>

// Which outside sign-in the account is backed up with, and the tokens of its one-time flows.
class SnsSignIn {
public:
    // These numbers are what the store holds, so renumbering them would change the meaning of
    // existing records.
    enum AUTH_SNS_TYPE {
        AUTH_SNS_TYPE_NONE = 0,
        AUTH_SNS_TYPE_X = 1,
        AUTH_SNS_TYPE_FACEBOOK = 2,
        AUTH_SNS_TYPE_APPLE = 3,
        AUTH_SNS_TYPE_GOOGLE = 4,
        AUTH_SNS_TYPE_PUBLISHER = 5,
    };

    static int getAuthenticatedSnsType();
    static void setAuthenticatedSnsType(int type);
    static void removeAuthenticatedSnsType() { setAuthenticatedSnsType(AUTH_SNS_TYPE_NONE); }

    static std::string getSnsAuthenticateToken();
    static void setSnsAuthenticateToken(const std::string& token);
    static void removeSnsAuthenticateToken() { setSnsAuthenticateToken(""); }

    static std::string getSnsMigrationToken();
    static void setSnsMigrationToken(const std::string& token);
    static void removeSnsMigrationToken() { setSnsMigrationToken(""); }

    static std::string getSnsBackupToken();
    static void setSnsBackupToken(const std::string& token);
    static void removeSnsBackupToken() { setSnsBackupToken(""); }
};
