#include "rules/design/banned_words.h"

#include <algorithm>

#include "engine/class_wide.h"
#include "engine/utf8.h"
#include "rules/design/design_table.h"

namespace Game::DesignManager {

using Words = std::vector<std::string>;

struct BannedWords {
  Words chatting, userName;
};
static BannedWords& Held() { return Engine::ClassWide<BannedWords>(); }

static Engine::Observable<Engine::Unit> LoadWords(const std::string& table, Words BannedWords::*into) {
  return LoadDesignCsv(table, [into](const Tavi::CsvParser& rows) {
    Words words;
    for (int row = 1; row < rows.RowCount(); ++row)
      // An empty word would be found everywhere.
      if (auto word = rows.GetString(row, "word"); !word.empty()) words.push_back(Engine::ToLower(word));
    std::ranges::stable_sort(words, std::greater(), &std::string::size);
    Held().*into = std::move(words);
  });
}

Engine::Observable<Engine::Unit> LoadBannedWords() {
  return LoadWords("chat_banned_word_data", &BannedWords::chatting).Then([] {
    return LoadWords("username_banned_word_data", &BannedWords::userName);
  });
}

Words GetForbiddenWords(const std::string& message, const Words& prohibitedWords) {
  auto lower = Engine::ToLower(message);
  Words found;
  for (auto& prohibited : prohibitedWords) {
    auto word = Engine::ToLower(prohibited);
    if (word.empty()) continue;
    for (auto at = lower.find(word); at != lower.npos; at = lower.find(word, at + word.size()))
      found.push_back(message.substr(at, word.size()));
  }
  return found;
}

Words GetForbiddenWordsInChattingMessage(const std::string& message) {
  return GetForbiddenWords(message, Held().chatting);
}

bool IsForbiddenUserName(const std::string& userName) {
  auto name = Engine::ToLower(userName);
  auto isIn = [&](const std::string& word) { return name.find(word) != name.npos; };
  return std::ranges::any_of(Held().userName, isIn) || std::ranges::any_of(Held().chatting, isIn);
}

}  // namespace Game::DesignManager
