#pragma once
#include "windows/common/QevWindow.h"

class Image;
class Text;
struct NewsItem;

// What the makers of the game have to tell. A link leads to more.
class LastsNewsWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(LastsNewsWindow)
  static const NewsItem* Current();  // none when there is nothing to tell
  void Open() override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  Ref<Image> newsImage;
  Ref<Text> body;
  Ref<VeltrinButton> moreInfo, okButton;
  std::string link_;  // of the news that are shown; the server may have others by now
};

// The same, by itself, once for each piece of news.
class UpdateNewsWindow : public LastsNewsWindow {
 public:
  static constexpr const char* HERO_NEWS = "280News";  // about a hero: they wait until she can be had
  DESCRIBED_CLASS(UpdateNewsWindow)
  static bool OpenAutomaticallyIfNeeded();
};
