// Rankings as lists, with their rows.
#pragma once
#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "game/data/model/ranking_models.h"
#include "ui/list/recycled_scroll_view.h"

namespace Game {

// One row of a ranking, on the boards and on the screen.
class PanelUserRanking : public Engine::Component {
 public:
  FIELDS(Engine::Component, m_imageBackground, m_profileImage, imageRankingIcons, textRank, textNickName, textScore)

  // Null shows a player who isn't ranked.
  void Set(const ContentsRankingUserInfoModel* model);

 private:
  // The backgrounds for the player's own row, for the first three, and for all others.
  std::vector<Engine::Ref<Engine::SceneObject>> m_imageBackground;
  std::vector<Engine::Ref<Engine::SceneObject>> imageRankingIcons;  // medals for the first three
  Engine::Ref<Engine::SceneObject> m_profileImage;
  Engine::Ref<Engine::Text> textRank, textNickName, textScore;
};

struct ContentsListElement : Tavi::RecycledScrollViewElement {
  explicit ContentsListElement(Packet::RankingContentsType type) : Type(type) {}
  Tavi::ElementId GetIdentifier() const override { return std::int64_t(Type); }
  Packet::RankingContentsType Type;
};

class ContentsListElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, textContentsName, button, ImageSelect)
  void OnCreate() override;

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  void OnSelected(bool selected) override;

  Engine::Child<Engine::Text> textContentsName;
  Engine::Child<Engine::Button> button;
  Engine::Ref<Engine::SceneObject> ImageSelect;
};

// Lists the games that have a ranking.
class ScrollViewContentsList : public Tavi::SimpleRecycledScrollViewAdapter<ContentsListElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<ContentsListElement>)

 private:
  void Request(bool refresh, Done onDone) override;
};

struct ContentsRankingElement : Tavi::RecycledScrollViewElement {
  explicit ContentsRankingElement(ContentsRankingUserInfoModel row) : UserData(std::move(row)) {}
  // Rows with the same content count as the same element, so that a refresh leaves them as they are.
  Tavi::ElementId GetIdentifier() const override;
  ContentsRankingUserInfoModel UserData;
};

class ContentsRankingElementUI : public Tavi::RecycledScrollViewElementUI {
 public:
  FIELDS(RecycledScrollViewElementUI, panelUserRanking)

 private:
  void Set(const Tavi::ElementPtr& newElement) override;
  Engine::Child<PanelUserRanking> panelUserRanking;
};

// Lists the players of a ranking, the best first.
class ScrollViewContentsRanking : public Tavi::SimpleRecycledScrollViewAdapter<ContentsRankingElement> {
 public:
  FIELDS(SimpleRecycledScrollViewAdapter<ContentsRankingElement>)
  void Set(Packet::RankingContentsType type, ContentsRankingType newRankingType);

 private:
  void Request(bool refresh, Done onDone) override;

  Packet::RankingContentsType contentsType{};
  ContentsRankingType rankingType = ContentsRankingType::Ranking;
};

}  // namespace Game
