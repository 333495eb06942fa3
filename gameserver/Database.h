#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <type_traits>

#include "engine/base/Fields.h"

struct sqlite3;
struct sqlite3_stmt;

namespace dawn::gameserver {

// One SQLite file. Whatever it refuses raises an Error with SQLite's own words: a FormatError when the file is damaged.
class Database {
public:
    // With the path ":memory:" there is no file, and all is gone with this.
    explicit Database(const std::string& path);
    ~Database();
    Database(const Database&) = delete;

    void Run(const std::string& sql) const;
    sqlite3_stmt* Prepare(const std::string& sql) const;
    void Step(sqlite3_stmt* statement) const;  // of one that gives no rows
    [[noreturn]] void Fail(const std::string& doing) const;

private:
    static int OnWritten(void* self, sqlite3*, const char*, int pages);

    const std::string path;
    sqlite3* file = nullptr;
    std::shared_ptr<std::atomic<bool>> isTidying = std::make_shared<std::atomic<bool>>(false);
};

// The rows of one class in a database. Each field that it describes is a column, the first one being the key: numbers
// and texts as they are, all else as JSON. A field that is new to an older file gets its column there.
class Rows {
public:
    Rows(const Database& database, const std::string& name, const FieldType& record, void* blankRow);
    ~Rows();
    Rows(const Rows&) = delete;

    // Gives false after the last one. A field that cannot be read keeps its value.
    bool ReadNext(void* row);
    void Write(void* row) const;
    void Remove(const FieldType& keyType, const void* key) const;

private:
    const Database& database;
    const FieldType& record;
    sqlite3_stmt *read = nullptr, *write = nullptr, *remove = nullptr;
};

// All rows of a class, by their keys. They stand in memory, where reading them costs nothing, and whoever wants to
// change one says so: what was changed is written at the end of the request. A class with a Derive() works out there
// what follows from its fields.
template <class T, auto Key>
class Table {
public:
    using Id = std::remove_cvref_t<decltype(std::declval<T>().*Key)>;

    Table(const Database& database, const std::string& name) : file(database, name, FieldTypeOf<T>(), &blank) {
        for (T row; file.ReadNext(&row); row = T{}) {
            if constexpr (requires { row.Derive(); }) row.Derive();
            Id id = row.*Key;
            rows.emplace(std::move(id), std::move(row));
        }
    }

    const T* Find(const Id& id) const {
        const auto found = rows.find(id);
        return found == rows.end() ? nullptr : &found->second;
    }
    // Lets a row that stands here be changed.
    T& Change(const T& row) {
        changed.insert(row.*Key);
        return const_cast<T&>(row);
    }
    T& Add(T row) {
        Id id = row.*Key;
        changed.insert(id);
        return rows.insert_or_assign(std::move(id), std::move(row)).first->second;
    }
    void Remove(const Id& id) {
        const Id own = id;  // it may stand in the row itself
        changed.insert(own);
        rows.erase(own);
    }

    size_t Count() const { return rows.size(); }
    auto begin() const { return rows.begin(); }
    auto end() const { return rows.end(); }

    bool HasChanges() const { return !changed.empty(); }
    void Write() {
        for (const Id& id : changed) {
            const auto row = rows.find(id);
            if (row == rows.end()) {
                file.Remove(FieldTypeOf<Id>(), &id);
                continue;
            }
            if constexpr (requires { row->second.Derive(); }) row->second.Derive();
            file.Write(&row->second);
        }
        changed.clear();
    }

private:
    T blank;
    Rows file;
    std::map<Id, T> rows;  // stay where they are
    std::set<Id> changed;
};

}  // namespace dawn::gameserver
