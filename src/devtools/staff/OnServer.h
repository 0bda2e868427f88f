#pragma once
#include "engine/standard.h"

// What the server has of something, for all that a page knows, letter by letter: as it was read, or as it was sent
// since, until an answer says that it arrived. A change goes there together with all of these, so that only what
// somebody else has written meanwhile is in its way.
class OnServer {
 public:
  explicit OnServer(std::string read = "") : all_{std::move(read)} {}
  const std::vector<std::string>& All() const { return all_; }
  const std::string& First() const { return all_.front(); }  // as it was for sure
  const std::string& Last() const { return all_.back(); }    // as it was sent last
  bool IsCertain() const { return all_.size() == 1; }
  bool MayBe(const std::string& text) const { return std::ranges::find(all_, text) != all_.end(); }
  void HasSent(const std::string& text) { all_.push_back(text); }
  void HasArrived(const std::string& text) {  // nothing earlier stands there any more
    if (MayBe(text)) all_.erase(all_.begin(), std::find(all_.rbegin(), all_.rend(), text).base() - 1);
  }

 private:
  std::vector<std::string> all_;
};
