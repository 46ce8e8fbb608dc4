/*
 * Fills two word lists from design tables and searches chat messages and user names for the words
 * on them. Loading lowercases the words and puts the longest first, and since a search goes
 * through its list in order, matches of longer words are reported before those of shorter ones. A
 * user name has to pass both lists, a chat message just the chatting one.
 */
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
    for (int row = 1; row < rows.RowCount(); ++row) words.push_back(Engine::ToLower(rows.GetString(row, "word")));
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
  // Positions found in these two texts are used to cut from `message`, so they have to line up
  // with it byte for byte, apart from the one space put in front of `apart`.
  auto lower = Engine::ToLower(message), apart = " " + Engine::BlankMarks(lower) + " ";
  Words found;
  for (auto& prohibited : prohibitedWords) {
    auto word = Engine::ToLower(prohibited);
    // An empty one would be found everywhere.
    if (word.find_first_not_of(' ') == word.npos) continue;
    std::size_t before = word.starts_with(' '), after = word.ends_with(' '), size = word.size() - before - after;
    bool standsApart = before || after;
    auto& text = standsApart ? apart : lower;
    // For " bad" in "so bad", `before` is 1 and `size` 3. The match in " so bad " is at 3, and 3 +
    // 1 - 1 gives 3, where "bad" begins in the message. The next search starts on the space that
    // closes a match, so that the same space can open another one.
    for (auto at = text.find(word); at != text.npos; at = text.find(word, at + before + size))
      found.push_back(message.substr(at + before - standsApart, size));
  }
  return found;
}

Words GetForbiddenWordsInChattingMessage(const std::string& message) {
  return GetForbiddenWords(message, Held().chatting);
}

bool IsForbiddenUserName(const std::string& userName) {
  return !GetForbiddenWords(userName, Held().userName).empty() || !GetForbiddenWordsInChattingMessage(userName).empty();
}

}  // namespace Game::DesignManager
