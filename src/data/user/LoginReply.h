#pragma once

class ServerObject;

// Hands what the login tells of the player to the features that it belongs to.
void takeLoginReply(const ServerObject& root, bool isAfterLogin);
