#pragma once

namespace sample {

class World;

// The ways of an account to another phone: by another service to which it is linked, or by its
// number and a password.
class Accounts {
public:
    explicit Accounts(World& world);
};

}  // namespace sample
