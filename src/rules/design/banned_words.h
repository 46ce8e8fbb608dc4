#pragma once
#include <string>
#include <vector>

#include "engine/observable.h"

namespace Game::DesignManager {

Engine::Observable<Engine::Unit> LoadBannedWords();

// Each place where a word occurs, as the message writes it: longer words first, each word's places in their order.
// " word" is only found where a word begins, "word " where one ends; the space isn't part of it.
std::vector<std::string> GetForbiddenWords(const std::string& message, const std::vector<std::string>& prohibitedWords);
std::vector<std::string> GetForbiddenWordsInChattingMessage(const std::string& message);
bool IsForbiddenUserName(const std::string& userName);

}  // namespace Game::DesignManager
