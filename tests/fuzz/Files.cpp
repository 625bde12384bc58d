// The files that a room's world travels in: the archive and the region file.

#include <SDL.h>
#include <SDL_image.h>
#include <archive.h>
#include <archive_entry.h>
#include <zlib.h>

#include <cstring>
#include <numeric>

#include "core/Deflate.h"
#include "engine/drawing/Texture.h"
#include "fuzz/Target.h"
#include "net/wire/BEBinary.h"
#include "server/UploadCheck.h"
#include "storage/RegionFile.h"
#include "storage/archives/WorldArchive.h"
#include "storage/old/RegionJournals.h"
#include "support/TemporaryFolder.h"

namespace fs = std::filesystem;

namespace {

// ---- Archives. An input is the tar archive, and is gzipped unless it is already ----

constexpr size_t kTarBlock = 512;

// A name alone makes a regular file with a few bytes in it; the other fields turn the entry into a
// folder, a link or a file with a hole.
struct Entry {
  std::string name;
  unsigned type = AE_IFREG;
  const char* link = nullptr;  // a hard one for a regular file
  bool isSparse = false;
};

Bytes Tar(int format, const std::vector<Entry>& entries) {
  Bytes bytes(16 << 10);
  size_t length = 0;
  archive* tar = archive_write_new();
  archive_write_set_format(tar, format);
  // Zero turns off blocking, so libarchive does not pad the archive to a full record and the seeds
  // stay short.
  archive_write_set_bytes_per_block(tar, 0);
  archive_write_open_memory(tar, bytes.data(), bytes.size(), &length);
  for (const Entry& one : entries) {
    // A sparse file has 600 bytes, of which only the ten from 590 on are declared as data below;
    // links and folders have none, and a plain file has five.
    const std::string content(one.isSparse ? 600 : one.link || one.type != AE_IFREG ? 0 : 5, 'x');
    archive_entry* entry = archive_entry_new();
    archive_entry_set_pathname(entry, one.name.c_str());
    archive_entry_set_mode(entry, one.type | 0644);
    archive_entry_set_size(entry, std::ssize(content));
    if (one.link) (one.type == AE_IFLNK ? archive_entry_set_symlink : archive_entry_set_hardlink)(entry, one.link);
    if (one.isSparse) archive_entry_sparse_add_entry(entry, 590, 10);
    archive_write_header(tar, entry);
    archive_write_data(tar, content.data(), content.size());
    archive_entry_free(entry);
  }
  // Freeing the writer also closes it, which writes the end of the archive, so length is final
  // only after this call.
  archive_write_free(tar);
  bytes.resize(length);
  return bytes;
}

std::vector<Bytes> Archives() {
  const TemporaryFolder folder;
  const std::string level = "level.dat", land = "region/r.0.0.mcr";
  for (const std::string& name : {level, land}) PutFile(folder / name, AsBytes(name));
  WorldArchive::Pack(folder.Path(), folder / "game.tar.gz", [] {});
  const Bytes packed = Folders::ReadFile(folder / "game.tar.gz");
  // The first two are what the game packs, gzipped and bare. The others are made by hand: a region
  // that is a symlink to the parent folder, a level.dat hard-linked to a file outside, a name
  // longer than the 100 bytes of a header's name field beside a repeated level.dat, and a sparse
  // region file.
  return {packed,
          Deflate::Unpack(packed, 1 << 20),
          Tar(ARCHIVE_FORMAT_TAR_USTAR, {{"region", AE_IFLNK, ".."}, {"./" + level}, {land}}),
          Tar(ARCHIVE_FORMAT_TAR_USTAR, {{"region", AE_IFDIR}, {level, AE_IFREG, "../beside"}, {land}, {"../beside"}}),
          Tar(ARCHIVE_FORMAT_TAR_GNUTAR, {{std::string(120, 'n')}, {level}, {land}, {level}}),
          Tar(ARCHIVE_FORMAT_TAR_PAX_INTERCHANGE, {{level}, {.name = land, .isSparse = true}})};
}

// Changes one block, and gives a header the checksum that goes with it.
Bytes MutateTar(std::span<const std::byte> input, Chance& chance) {
  constexpr size_t kChecksum = 148, kMagic = 257;
  if (input.size() < kTarBlock) return {};
  Bytes tar(input.begin(), input.end());
  const auto block = std::span(tar).subspan(Pick(chance, tar.size() / kTarBlock) * kTarBlock, kTarBlock);
  // The part starts at a multiple of 4 up to 252 and so ends at byte 264 at the latest, which
  // keeps the changes to a header in its fields up to the magic.
  const auto part = block.subspan(Pick(chance, 64) * 4, 12);
  Bytes changed = MutateBytes(part);
  // A mutation may change the length; the part goes back to 12 bytes so that the blocks behind it
  // stay where they are.
  changed.resize(part.size());
  std::ranges::copy(changed, part.begin());
  // A block of content, or a header whose magic was just changed, has no checksum to mend.
  if (!AsText(block).substr(kMagic).starts_with("ustar")) return tar;

  // The sum is taken with the checksum field full of spaces. It is at most 512 * 255 = 130560, or
  // 377000 in octal, so six digits are enough; the seventh byte copied is the closing zero, and
  // the eighth stays a space.
  std::memset(&block[kChecksum], ' ', 8);
  const int sum = std::accumulate(block.begin(), block.end(), 0, [](int all, std::byte one) { return all + int(one); });
  std::memcpy(&block[kChecksum], fmt::format("{:06o}", sum).c_str(), 7);
  return tar;
}

void UnpackArchive(std::span<const std::byte> input) {
  const bool isPacked = AsText(input).starts_with("\x1f\x8b");
  // Since a bare tar is compressed only here, a mutation reaches the headers and does not break
  // the gzip stream around them.
  const Bytes packed = isPacked ? Bytes(input.begin(), input.end()) : Deflate::ToGzip(input, 1);
  const bool isTaken = IsWorldArchive(packed);

  const TemporaryFolder folder;
  PutFile(folder / "game.tar.gz", packed);
  const fs::path world = "above/world";
  bool isWhole = false;
  try {
    int pieces = 0;  // a sparse entry may be a gigabyte of zeros
    // Nineteen calls pass and the twentieth throws, which ends the unpacking like any other
    // IoError.
    const auto giveUp = [&] { ++pieces < 20 ? void() : throw IoError("Enough"); };
    WorldArchive::Unpack(folder / "game.tar.gz", folder / world, giveUp, [] {});
    isWhole = true;
  } catch (const IoError& error) {
    // The server's check and the unpacker must agree: once the check has taken an archive,
    // unpacking may still fail, but not because an entry leads out.
    Require(!isTaken || !std::strstr(error.what(), "leads out"), "The server takes no archive that leads out");
  }

  // These hold after a failed unpacking too: it may leave less than the whole world, but nothing
  // under another name. The archive itself lies in the same folder and counts as the third file.
  const std::set<fs::path> files{"game.tar.gz", world / "level.dat", world / "region/r.0.0.mcr"};
  const std::set<fs::path> folders{"above", world, world / "region"};
  size_t count = 0;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder.Path())) {
    const bool isFile = entry.is_regular_file();
    Require((isFile ? files : folders).contains(entry.path().lexically_relative(folder.Path())),
            "Nothing but the two files is written");
    Require(!entry.is_symlink() && (!isFile || entry.hard_link_count() == 1), "No link is made");
    count += isFile;
  }
  Require(!isWhole || count == files.size(), "An archive that was unpacked gave both files");
}

const Target kArchive({"archive", Archives, UnpackArchive, MutateTar, 12 << 10});

// ---- Region files. They are mostly zeros, so an input tells only what counts ----

constexpr size_t kSector = 4096, kMostSectors = 12;
constexpr int kChunks = 4;

struct Region {
  std::array<uint32_t, kChunks> locations;  // of the first entries
  std::string journal;
  std::vector<std::string> sectors;  // how each begins, behind the tables

  // Writing a seed and reading an input share this order, so moving a field changes what stored
  // inputs mean.
  static void Fields(auto& wire, auto& it) {
    for (auto& location : it.locations) wire(location);
    wire(it.journal, it.sectors);
  }
};

std::vector<Bytes> Regions() {
  const TemporaryFolder folder;
  {
    RegionFile file(folder / "r.0.0.mcr");
    for (int x = 0; x < kChunks; x++) file.Write({x, 0}, AsBytes(fmt::format("Record {}", x)));
  }
  const Bytes stored = Folders::ReadFile(folder / "r.0.0.mcr");
  const Bytes packed = RegionFile::Pack(AsBytes("Record 5"));
  // The record's own header is a length of four bytes and one byte of type. The journal counts all
  // five, while the record's length counts just the type byte, hence + 5 and + 1. The checksum
  // stays 0 here, as PutRegion fills it in.
  const auto length = static_cast<int32_t>(packed.size());
  Bytes journal;  // one change: checksum, entry, place, time, length; then the record with a header of its own
  for (int32_t number : {0, 1, 0x201, 0, length + 5, length + 1}) BEBinaryWriter(journal).Put(number);
  journal.push_back(std::byte{2});
  journal.insert(journal.end(), packed.begin(), packed.end());
  Region region{.journal = std::string(AsText(journal))};
  BEBinaryParser table(stored);
  for (uint32_t& location : region.locations) table.Get(location);
  // The tables take the first two sectors, so the records begin at byte 8192.
  for (size_t at = 2 * kSector; at < stored.size(); at += kSector)
    region.sectors.emplace_back(AsText(stored).substr(at, 24));
  Bytes seed;
  BEBinaryWriter(seed).Put(region);
  return {seed};
}

// No fuzzer guesses checksums.
Bytes WithChecksums(Bytes journal) {
  constexpr size_t kHeader = 20;
  uLong checksum = 0;
  for (size_t at = 0, length = 0; at + kHeader <= journal.size(); at += kHeader + length) {
    length = BEBinaryParser(std::span(journal).subspan(at + kHeader - 4)).Read<uint32_t>();
    // A change that claims more bytes than are left ends the walk and keeps its checksum as it is.
    // The loop's condition keeps this subtraction from going below zero.
    if (length > journal.size() - at - kHeader) break;
    // The checksum runs on from the change before, so it depends on all the earlier ones. It skips
    // its own four bytes: a record of 30 bytes gives 16 + 30 = 46 bytes to sum.
    checksum = crc32(checksum, reinterpret_cast<const Bytef*>(&journal[at + 4]), uInt(kHeader - 4 + length));
    BEBinaryWriter(journal).PutAt(at, int32_t(checksum));
  }
  return journal;
}

void PutRegion(const fs::path& path, const Region& region) {
  Bytes file;
  BEBinaryWriter(file).Put(region.locations);
  for (size_t i = 0; i < std::min(region.sectors.size(), kMostSectors); i++) {
    // Growing the file to the start of the next sector fills the gap with zeros: the first text
    // goes to 8192, the second to 12288. Nothing pads the last one, so the file can end inside a
    // sector.
    file.resize((2 + i) * kSector);
    BEBinaryWriter(file).Put(WholeText{region.sectors[i]});
  }
  PutFile(path, file);
  PutFile(path.string() + ".journal", WithChecksums(AsBytes(region.journal)));
}

void UseRegion(std::span<const std::byte> input) {
  const TemporaryFolder folder;
  const fs::path path = folder / "r.0.0.mcr";
  try {
    PutRegion(path, BEBinaryParser(input).Read<Region>());
  } catch (const MalformedError&) {
    return;
  }

  std::array<std::optional<Bytes>, kChunks + 1> records;
  // The file is read once before its journal is dealt with. The result is dropped, because all
  // that is asked is that reading copes with any table.
  RegionFile(path, RegionFile::ReadOnly()).Read({0, 0});
  FinishRegionJournals(folder.Path());
  {
    RegionFile file(path);
    // All the reads come before the writes, so records holds what was there before, and an absent
    // record must stay absent. The writes then replace the first record and add one just behind
    // the locations that the input sets.
    for (int x = 0; x < kChunks; x++) records[size_t(x)] = file.Read({x, 0});
    for (int x : {0, kChunks}) file.Write({x, 0}, *(records[size_t(x)] = AsBytes(fmt::format("New {}", x))));
  }
  // Opened anew, so that the comparison is with what reached the disk.
  RegionFile file(path);
  for (int x = 0; x <= kChunks; x++) {
    Require(file.Read({x, 0}) == records[size_t(x)], "Writing a record changes that one, and no other");
  }
  Require(fs::file_size(path) < 16 << 20, "A small file stays small");
}

const Target kRegion({.name = "region", .seeds = Regions, .run = UseRegion, .longest = 512});

// ---- Pictures: tiles come over plain HTTP, and worlds bring their screenshots ----

std::vector<Bytes> Pictures() {
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      SDL_CreateRGBSurfaceWithFormat(0, 12, 8, 24, SDL_PIXELFORMAT_RGB24), SDL_FreeSurface);
  Bytes jpeg(4096);
  SDL_RWops* stream = SDL_RWFromMem(jpeg.data(), int(jpeg.size()));
  // The 0 leaves the stream open, because its position is still needed to learn how long the JPEG
  // is.
  IMG_SaveJPG_RW(surface.get(), stream, 0, 90);
  jpeg.resize(size_t(SDL_RWtell(stream)));
  SDL_RWclose(stream);
  return {Texture(12, 8, std::vector<Color>(96, {1, 2, 3, 100})).ToPng(), std::move(jpeg)};
}

void ReadPicture(std::span<const std::byte> file) {
  constexpr uint64_t kMostPixels = 1 << 20;
  try {
    const auto picture = Texture::FromPicture(file, kMostPixels);
    Require(picture->Pixels().size() <= kMostPixels, "No picture is larger than asked for");
  } catch (const IoError&) {
  }
}

// The chunks of a PNG get their checksums again.
Bytes MutatePicture(std::span<const std::byte> file, Chance&) {
  constexpr size_t kSignature = 8, kAround = 12;  // length, type and checksum of a chunk
  Bytes picture = MutateBytes(file);
  for (size_t at = kSignature; at + kAround <= picture.size();) {
    const auto length = BEBinaryParser(std::span(picture).subspan(at)).Read<int32_t>();
    // A length that is negative or runs past the end stops the walk, and the rest keeps its old
    // checksums. This also ends it for a picture that is not a PNG, once its bytes make no fitting
    // length.
    if (length < 0 || size_t(length) > picture.size() - at - kAround) break;
    const size_t end = at + 8 + size_t(length);
    // The checksum covers type and data but not the length. For a first chunk with 13 bytes of
    // data, at is 8 and end is 29; the checksum fills bytes 29 to 32, and the next chunk starts at
    // 33.
    const uLong checksum = crc32(0, reinterpret_cast<const Bytef*>(&picture[at + 4]), uInt(length) + 4);
    for (size_t i = 0; i < 4; i++) picture[end + i] = std::byte(checksum >> (24 - 8 * i));
    at = end + 4;
  }
  return picture;
}

const Target kPicture({"picture", Pictures, ReadPicture, MutatePicture});

}  // namespace
