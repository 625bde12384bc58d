/*
 * Builds a panel of four small labels in debug builds, each driven by a component. DebugLine runs
 * the loop: it calls Refresh, waits for UpdateInterval and starts again, and the derived classes
 * only supply the text. FPSDebug also gathers samples on the frames in between, and PlayerDebug
 * switches the opacity of the whole panel through a stored preference.
 */
#include "hud/debug/DebugOverlays.h"

#include <fmt/format.h>

#include "core/ThreadProcessor.h"
#include "core/TimeController.h"
#include "core/settings/OptionsStorage.h"
#include "engine/Time.h"
#include "engine/platform/Input.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Scenes.h"
#include "player/Player.h"
#include "render/MeshDataPool.h"
#include "render/streaming/ChunkletViews.h"
#include "storage/RegionFile.h"
#include "world/Chunk.h"
#include "world/ChunkContentPool.h"

namespace {

constexpr std::string_view kPreference = "DEBUG_INFO";

}  // namespace

// A hidden panel is only clear: its lines must run on to hear Tab.
void AddDebugOverlays(const Ui& column, Player& player) {
  if (!OptionsStorage::IsDebugBuild()) return;
  const Ui panel = column.Column("Debug").Gap(0).Alpha(IsDebugInfoShown() ? 1 : 0);
  const auto line = [&](const char* name) { return panel.Line(name).TextSize(Theme::SmallText).Align(1); };
  line("FPSDebug").Add<FPSDebug>();
  line("PoolsDebug").Add<PoolsDebug>();
  line("ThreadsDebug").Add<ThreadsDebug>();
  line("PlayerDebug").Add<PlayerDebug>(player, panel);
}

bool IsDebugInfoShown() {
  // Shown unless the preference was stored as 0.
  return Preferences::GetInt(kPreference, 1) != 0;
}

Routine DebugLine::RefreshRoutine() {
  // The first refresh comes at once, before any wait. The interval is read again each round, so a
  // new value counts from the next wait.
  for (;;) {
    Refresh(Ui(Object()));
    co_await Seconds(UpdateInterval);
  }
}

// ---- Frames ----

Color FPSDebug::ColorOf(float fps) {
  // 9.5 gives Danger, 10 and 29.8 give Accent, 29.9 and more give Good.
  constexpr double kSmooth = 29.9, kBearable = 10;
  return fps < kBearable ? Theme::Danger : fps < kSmooth ? Theme::Accent : Theme::Good;
}

void FPSDebug::OnFrame() {
  // A frame without duration would add an infinite rate and spoil the sum.
  if (Time::FrameSeconds() <= 0) return;
  // Rates are averaged, not times: frames of 0.01 and 0.1 seconds give (100 + 10) / 2 = 55.
  _accum += 1 / Time::FrameSeconds();
  _frames++;
}

void FPSDebug::Refresh(const Ui& label) {
  const float fps = _frames > 0 ? _accum / float(_frames) : 0;
  label.Set(Verbatim(fmt::format("FPS: {:.1f}", fps))).Tint(ColorOf(fps));
  // Starting from zero makes each figure cover only the frames since the last refresh.
  _accum = 0;
  _frames = 0;
}

// ---- Pools and tasks ----

void PoolsDebug::Refresh(const Ui& label) {
  const ChunkletViews* views = Scenes::FindOnly<ChunkletViews>();
  // Without the views the label keeps its last text.
  if (!views) return;
  const PoolFill meshes = MeshDataPoolFill(), contents = ChunkContentPoolFill(), objects = views->ObjectPoolFill();
  label.Set(Verbatim(fmt::format("Pools: {}/{} md, {}/{} cc, {}/{} cgo", meshes.count, meshes.maxCapacity,
                                 contents.count, contents.maxCapacity, objects.count, objects.maxCapacity)));
}

void ThreadsDebug::Refresh(const Ui& label) {
  label.Set(Marked("Tasks: {0}", ThreadProcessor::QueuedTasksCount()));
}

// ---- The player ----

std::string PlayerDebug::TextOf(TimeDate now, Vector2i chunk) {
  constexpr uint32_t kFirstHour = 6;
  // Hour 0 of the ticks is 6 AM on the clock. 450 minutes are 7:30 after that, so hour is 13 and
  // the text reads 1:30 PM; 1080 minutes give hour 0, which reads 12:00 AM.
  const uint32_t minutes = now.ToTime().Ticks() * 60 / TimeDate::TicksPerHour;
  const uint32_t hour = (minutes / 60 + kFirstHour) % 24;
  const Vector2i file = RegionFile::GetFileCoords(chunk);
  return fmt::format("time: {}:{:02} {} Chnk:{},{}, fl:{},{}", (hour + 11) % 12 + 1, minutes % 60,
                     hour < 12 ? "AM" : "PM", chunk.X, chunk.Z, file.X, file.Z);
}

void PlayerDebug::Refresh(const Ui& label) {
  // Tab is looked at only once per refresh, so it must be held until the next one, and holding on
  // switches again each time.
  if (Input::IsHeld(Key::Tab)) {
    Preferences::SetInt(kPreference, IsDebugInfoShown() ? 0 : 1);
    _panel.Alpha(IsDebugInfoShown() ? 1 : 0);
  }
  const ChunkPtr& chunk = _player.OwnerChunk();
  if (chunk) label.Set(Verbatim(TextOf(TimeController::Instance()->Now(), chunk->Position())));
}
