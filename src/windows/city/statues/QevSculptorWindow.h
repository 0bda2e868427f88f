#pragma once
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/city/BuildingActions.h"
#include "windows/city/BuildingPictures.h"
#include "windows/common/QevWindow.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/QevOrbIconPair.h"

class Sculptor;
class SculptorStatue;

// The edge of its card, in the colour of its orbs.
class StatueBorder : public Rect {
 public:
  Colour colour;
  DESCRIBED_CLASS(StatueBorder)

 protected:
  void Draw(DrawContext& on) override;
};

// A statue that could be made.
class QevSculptorStatueInfo : public Component {
 public:
  static Event<SculptorStatue&> OnChosen;
  DESCRIBED_CLASS(QevSculptorStatueInfo)
  void Initialize(SculptorStatue& statue);

 protected:
  void OnCreate() override;

 private:
  SculptorStatue* Statue = nullptr;  // a template, which is always there
  Ref<Text> statueTitle, statueDescription, timeCost;
  Ref<BuildingThumbnail> statueImage;
  Ref<QevOrbIconPair> orbCost;
  Ref<StatueBorder> border;
};

// The statues of one colour, from small to large.
class QevSculptorRow : public Component {
 public:
  DESCRIBED_CLASS(QevSculptorRow)
  void Initialize(const Sculptor& sculptor, OrbColor color);

 private:
  Ref<Text> rowTitle, rowDescription, rowCapacity;
  Ref<Image> arrow;
  RowList<QevSculptorStatueInfo> instancedStatuesInfo;
};

// Which statue the sculptor makes next.
class QevSculptorWindow : public QevWindow, public OpensForBuilding {
 public:
  DESCRIBED_CLASS(QevSculptorWindow)
  using QevWindow::Open;
  void OpenFor(Building& building) override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  void NewStatueInfo_OnClickEvent(SculptorStatue& statue);
  Ref<Sculptor> sculptorBuilding;
  RowList<QevSculptorRow> instancedRows;
  RowList<QevOrbIconPair> orbIconPairs;
};
