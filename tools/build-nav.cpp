// Writes the navigation mesh of every scene into a folder: build-nav <folder>. A part of the build. Skips meshes whose
// ground hasn't changed.
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/nav/mesh_file.h"
#include "engine/scene/loader.h"

namespace fs = std::filesystem;

namespace {
/// True if another scene includes this one. Such scenes get no mesh of their own.
bool isPart(const std::string& name, const std::vector<std::string>& files) {
    for (const std::string& file : files) {
        std::ifstream in(assetFolder() + "/" + file);
        std::string text(std::istreambuf_iterator<char>(in), {});
        if (text.find("\"scenes/" + name + "\"") != text.npos) return true;
    }
    return false;
}

/// True if the file is intact and was made from this ground.
bool isMeshOf(const nav::Ground& ground, const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    nav::MeshFile file;
    return file.read(nav::Bytes(std::istreambuf_iterator<char>(in), {})) &&
           file.fingerprint == nav::fingerprint(ground);
}
}  // namespace

int main(int count, char** words) {
    if (count != 2) return std::fprintf(stderr, "build-nav <folder>\n"), 2;
    if (!canReadScenes()) return 1;
    fs::path folder = words[1];
    fs::create_directories(folder);
    Settings settings;
    settings.mode = Settings::Mode::headless;
    Engine::start(settings);
    std::vector<std::string> files = assetFiles("scenes", ".json");
    for (const std::string& file : files) {
        std::string name = file.substr(7, file.size() - 12);  // "scenes/school.json"
        fs::path target = folder / (name + ".nav");
        nav::Ground ground;
        if (!isPart(name, files) && buildScene(name)) ground = nav::groundOfScene();
        Scene::clear();
        if (ground.solids.empty() && ground.corners.empty()) {
            fs::remove(target);
            continue;
        }
        if (isMeshOf(ground, target)) continue;
        nav::Bytes mesh = nav::buildMesh(ground);
        fs::create_directories(target.parent_path());
        fs::path fresh = target.string() + ".new";
        std::ofstream out(fresh, std::ios::binary);
        out.write(reinterpret_cast<const char*>(mesh.data()), std::streamsize(mesh.size()));
        out.close();
        if (!out) return std::fprintf(stderr, "%s can't be written\n", fresh.c_str()), 1;
        fs::rename(fresh, target);
    }
    Engine::stop();
    return 0;
}
