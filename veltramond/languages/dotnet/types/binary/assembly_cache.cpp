/*
 * Stores the types read from an assembly in a file of their own and reads them back while they
 * still fit. Keep writes three lines of description, then the types. Find builds the description
 * anew from the assembly file and the stored types, and accepts the file only when it begins with
 * just that. A changed assembly, a damaged file or another Header thus gives null, and the caller
 * reads the assembly itself.
 */
#include "veltramond/languages/dotnet/types/binary/assembly_cache.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/log.h"
#include "veltramond/languages/dotnet/types/binary/type_archive.h"

#include <chrono>
#include <cstdint>

namespace veltramond::languages::dotnet {
namespace {

/// Changes with all that a file says.
constexpr std::string_view Header = "Veltramond assembly types 1\n";
constexpr std::string_view Suffix = ".Reflection.dat";
constexpr auto LongestStay = std::chrono::days(15);

/// The same in every run.
uint64_t Hash(std::string_view bytes) {
    uint64_t hash = 0xCBF29CE484222325;
    // Without the cast, bytes from 0x80 on would give another hash where char is signed.
    for (char byte : bytes) hash = (hash ^ uint8_t(byte)) * 0x100000001B3;
    return hash;
}

/// What a kept file begins with. It fits only the assembly file as it was, and only what follows as it was written.
std::string DescribeFile(const std::filesystem::path& assembly, std::string_view types) {
    std::error_code error;
    auto time = std::filesystem::last_write_time(assembly, error).time_since_epoch().count();
    auto size = std::filesystem::file_size(assembly, error);
    return std::string(Header) + assembly.string() + "\n" + std::to_string(time) + " " + std::to_string(size) + " " +
           std::to_string(Hash(types)) + "\n";
}

}  // namespace

std::filesystem::path AssemblyCache::FileOf(const std::filesystem::path& assembly) const {
    // The hash of the whole path keeps apart assemblies of one name in different folders.
    return folder / (assembly.stem().string() + "-" + std::to_string(Hash(assembly.string())) + std::string(Suffix));
}

base::Ref<const BinaryAssembly> AssemblyCache::Find(const std::filesystem::path& assembly) const {
    std::error_code error;
    if (!std::filesystem::exists(FileOf(assembly), error)) return nullptr;
    try {
        std::string file = base::ReadFile(FileOf(assembly));
        size_t start = 0;
        // Moves to the third line break, where the description ends. After the first round the
        // search starts one character further, or it would find the same break again.
        for (int line = 0; line < 3 && start != file.npos; ++line) start = file.find('\n', start + (line > 0));
        if (start == file.npos) return nullptr;
        std::string_view types = std::string_view(file).substr(start + 1);
        return file.starts_with(DescribeFile(assembly, types)) ? ReadTypes(types, assembly) : nullptr;
    } catch (const base::InputOutputException&) {
        return nullptr;
    }
}

void AssemblyCache::Keep(const BinaryAssembly& assembly) const {
    // What was read only in part must not be kept, or Find would return it until the assembly file
    // changes.
    if (assembly.HasLoadErrors()) return;
    try {
        std::filesystem::create_directories(folder);
        std::string types = WriteTypes(assembly);
        base::WriteFileSafely(FileOf(assembly.Location()), DescribeFile(assembly.Location(), types) + types);
    } catch (const std::exception&) {
        base::Log(u"What was read of an assembly is not kept", std::current_exception());
    }
}

void AssemblyCache::Prune() const {
    std::error_code error;
    auto now = std::filesystem::file_time_type::clock::now();
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        std::error_code fileError;
        bool isOld = now - entry->last_write_time(fileError) >= LongestStay + std::chrono::days(1);
        // Each entry has its own fileError, so one that cannot be read is left alone and does not
        // end the loop. The suffix spares other files in the folder.
        if (isOld && !fileError && entry->path().filename().string().ends_with(Suffix))
            std::filesystem::remove(entry->path(), fileError);
    }
}

}  // namespace veltramond::languages::dotnet
