#pragma once
#include <string>
#include <vector>

#include "engine/observable.h"

namespace Game::DesignManager {

Engine::Observable<Engine::Unit> LoadBannedWords();

// Returns all occurrences of the words, spelled as in the message: word by word, and for each word from left to right.
// A word with a leading space is only found where a word begins, one with a trailing space only where a word ends. The
// space isn't part of the result.
std::vector<std::string> GetForbiddenWords(const std::string& message, const std::vector<std::string>& prohibitedWords);
std::vector<std::string> GetForbiddenWordsInChattingMessage(const std::string& message);
bool IsForbiddenUserName(const std::string& userName);

}  // namespace Game::DesignManager
