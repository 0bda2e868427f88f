#pragma once
#include "engine/render/effect.h"
#include "engine/render/view.h"

// Plays an effect at its object. Particles stay in the world when the object moves on. Without a display it keeps the
// same time, so that whoever waits for its end does so anywhere.
class ParticleView : public View {
 public:
  std::string effect;         // a file of assets/effects
  bool playsOnEnable = true;  // or when it is told its effect, if that is later
  DESCRIBED_CLASS(ParticleView)

  void Play();                   // from the start; an effect that loops begins as if it had long been on
  void PlayFrom(float seconds);  // as if it had begun that long ago
  void Pause();                  // all of it stands still in the air until it plays again
  void Stop();                   // no new ones; those in the air live on
  void Emit(int count);          // of each spray, at once
  void Clear();
  bool IsPlaying() const { return isPlaying_; }
  bool IsAlive() const { return isPlaying_ || !particles_.empty(); }
  float LongestLife() const;  // of one particle

 protected:
  void OnEnable() override;
  void OnDisable() override { Clear(); }
  void OnFrame() override;
  void Draw(DrawList& list) override;

 private:
  struct Born {
    int spray;
    double born;
    uint32_t seed;
    vec3 from;
    quat turn;
    float scale;
  };
  void Begin(int spray, double born);
  double Now() const;

  bool isPlaying_ = false, waits_ = false;  // for an effect
  double started_ = 0;
  std::optional<double> pausedAt_;
  vec3 last_{0};              // place
  std::vector<double> next_;  // when each spray gives its next one
  std::vector<Born> particles_;
  uint32_t count_ = 0;
};
