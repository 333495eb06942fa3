/*
 * Keeps described records in SQLite and turns its error codes into exceptions. Database holds one
 * connection; Rows derives a table and three prepared statements from the fields that a record
 * describes, and carries rows in and out through them. The order of those fields holds it
 * together: statements, binding and reading follow it, and the first field is the key. Commits go
 * to a log first, which a background task with a connection of its own moves into the file.
 */
#include "gameserver/Database.h"

#include <sqlite3.h>

#include "engine/base/Log.h"
#include "engine/content/FieldsJson.h"
#include "engine/workers/Workers.h"

namespace dawn::gameserver {

Database::Database(const std::string& path) : path(path) {
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    try {
        if (sqlite3_open_v2(path.c_str(), &file, flags, nullptr) != SQLITE_OK) Fail("opening " + path);
        // What is written is safe from a program that ends at any moment, and no frame waits for the disk.
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = NORMAL");
        sqlite3_busy_timeout(file, 2000);
        // This hook takes the place of SQLite's automatic checkpoint, so while the connection is
        // open the log is put away by OnWritten alone.
        sqlite3_wal_hook(file, OnWritten, this);
    } catch (...) {
        // No destructor runs for a constructor that throws, and SQLite usually hands out a handle
        // even when opening fails.
        sqlite3_close_v2(file);
        throw;
    }
}

// Statements may still be open here: this way of closing waits until the last of them is
// finalized. GameServer needs that when it replaces the Database while the old Community still
// stands.
Database::~Database() { sqlite3_close_v2(file); }

// What is written stands in a log first. Somebody else puts it in its place, for that means to wait for the disk. Where
// more comes in meanwhile than he can put away, whoever writes does it: a log that grows on would fill the disk.
int Database::OnWritten(void* self, sqlite3* file, const char*, int pages) {
    constexpr int many = 1000, tooMany = 8000;
    const auto& database = *static_cast<Database*>(self);
    if (pages >= tooMany) sqlite3_wal_checkpoint_v2(file, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    // The flag is asked last because asking sets it. At 500 pages it is left alone; at 1500 the
    // first commit sets it and starts the task, and later ones return until that is done.
    if (pages < many || pages >= tooMany || database.isTidying->exchange(true)) return SQLITE_OK;
    Later([path = database.path, isTidying = database.isTidying] {
        sqlite3* file = nullptr;
        if (sqlite3_open_v2(path.c_str(), &file, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr) == SQLITE_OK) {
            // The pragma reads the file first. Without that there would seem to be no log.
            sqlite3_exec(file, "PRAGMA wal_checkpoint(PASSIVE)", nullptr, nullptr, nullptr);
        }
        sqlite3_close_v2(file);
        *isTidying = false;
    });
    // Any other value would make the statement that has just committed look as if it had failed.
    return SQLITE_OK;
}

void Database::Fail(const std::string& doing) const {
    const std::string what = doing + ": " + sqlite3_errmsg(file);
    const int error = sqlite3_errcode(file);
    if (error == SQLITE_CORRUPT || error == SQLITE_NOTADB) throw FormatError(what);
    throw Error(what);
}

void Database::Run(const std::string& sql) const {
    if (sqlite3_exec(file, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail(sql);
}

sqlite3_stmt* Database::Prepare(const std::string& sql) const {
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(file, sql.c_str(), -1, &statement, nullptr) != SQLITE_OK) Fail(sql);
    return statement;
}

void Database::Step(sqlite3_stmt* statement) const {
    const int result = sqlite3_step(statement);
    // The reset comes first so that the statement can run again even after an error, which SQLite
    // still reports to Fail afterwards.
    sqlite3_reset(statement);
    if (result != SQLITE_DONE) Fail(sqlite3_sql(statement));
}

// ---- rows ----

namespace {

bool IsWhole(const FieldType& type) {
    return type.kind == FieldKind::Whole || type.kind == FieldKind::Enum || type.kind == FieldKind::Bool;
}

void Bind(sqlite3_stmt* statement, int place, const FieldType& type, const void* value) {
    if (IsWhole(type)) {
        sqlite3_bind_int64(statement, place, type.getWhole(value));
        return;
    }
    const std::string text = type.kind == FieldKind::Text ? type.getText(value) : ToJson(type, value).Write();
    // SQLite has to copy the text: it is gone when this returns, and the statement runs later.
    sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
}

void ReadColumn(sqlite3_stmt* statement, int place, const FieldType& type, void* value) {
    const auto* bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement, place));
    // The size is asked after the text, since fetching the text may convert the value and change
    // its size.
    const std::string_view text(bytes ? bytes : "", static_cast<size_t>(sqlite3_column_bytes(statement, place)));
    if (type.kind == FieldKind::Text) type.setText(value, text);
    else if (!text.empty()) FieldsReader().Read(Json::Parse(text), type, value);
}

void ForEachField(const FieldType& record, void* row, std::function<void(const Field&)> visit) {
    EachField fields(std::move(visit));
    record.describe(row, fields);
}

}  // namespace

// The blank row only lends its names and types. A whole field "id" followed by a text "name" gives
// the definitions "id INTEGER PRIMARY KEY NOT NULL, name TEXT", the columns "id, name" and the
// places "?, ?".
Rows::Rows(const Database& database, const std::string& name, const FieldType& record, void* blankRow)
    : database(database), record(record) {
    std::string key, definitions, columns, places;
    std::vector<std::string> added;
    ForEachField(record, blankRow, [&](const Field& field) {
        std::string definition = std::string(field.name) + (IsWhole(field.type) ? " INTEGER" : " TEXT");
        if (key.empty()) {
            key = field.name;
            definition += " PRIMARY KEY NOT NULL";
        } else {
            definitions += ", ", columns += ", ", places += ", ";
            added.push_back(definition);
        }
        definitions += definition, columns += field.name, places += "?";
    });
    database.Run("CREATE TABLE IF NOT EXISTS " + name + " (" + definitions + ")");
    // A table that was there already is not touched by the statement above, so later fields are
    // added one by one. They stand empty in older rows, which ReadNext allows for.
    for (const std::string& definition : added) {
        const std::string column = definition.substr(0, definition.find(' '));
        sqlite3_stmt* found =
            database.Prepare("SELECT 1 FROM pragma_table_info('" + name + "') WHERE name = '" + column + "'");
        const bool isThere = sqlite3_step(found) == SQLITE_ROW;
        sqlite3_finalize(found);
        if (!isThere) database.Run("ALTER TABLE " + name + " ADD COLUMN " + definition);
    }
    read = database.Prepare("SELECT " + columns + " FROM " + name + " ORDER BY " + key);
    write = database.Prepare("INSERT OR REPLACE INTO " + name + " (" + columns + ") VALUES (" + places + ")");
    remove = database.Prepare("DELETE FROM " + name + " WHERE " + key + " = ?");
}

Rows::~Rows() {
    for (sqlite3_stmt* statement : {read, write, remove}) sqlite3_finalize(statement);
}

bool Rows::ReadNext(void* row) {
    const int result = sqlite3_step(read);
    if (result != SQLITE_ROW) {
        sqlite3_reset(read);
        if (result != SQLITE_DONE) database.Fail("reading");
        return false;
    }
    ForEachField(record, row, [&, column = 0](const Field& field) mutable {
        // Counted before a null is skipped, or the fields after it would read their neighbour's
        // column.
        const int place = column++;
        if (sqlite3_column_type(read, place) == SQLITE_NULL) return;  // from before there was that field
        Guarded("the server's data, " + std::string(field.name),
                [&] { ReadColumn(read, place, field.type, field.value); });
    });
    return true;
}

// Places to bind begin at 1, whereas the columns that ReadNext reads begin at 0.
void Rows::Write(void* row) const {
    ForEachField(record, row,
                 [&, place = 0](const Field& field) mutable { Bind(write, ++place, field.type, field.value); });
    database.Step(write);
}

void Rows::Remove(const FieldType& keyType, const void* key) const {
    Bind(remove, 1, keyType, key);
    database.Step(remove);
}

}  // namespace dawn::gameserver
