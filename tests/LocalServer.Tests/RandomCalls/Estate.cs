/*
 * Finds out what a call has changed in an account, from what the server has stored. Look compares
 * the sum of each document with the last look, and only if one differs does it count all
 * belongings anew through the store and return the differences. Sums and counts are kept between
 * looks, so the first Look reports all that it counts as gained and is the starting point for
 * later ones. Faults checks the last count and the stored books for states that must not occur.
 * The connection stays open until Dispose.
 */
using Microsoft.Data.Sqlite;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// All that an account is worth, as the server has stored it, and what a call has made of it: things, and how far they have grown.
/// </summary>
internal sealed class Estate(AccountStore store, string file, long account) : IDisposable
{
    /// <summary>They change with anything that happens.</summary>
    private static readonly HashSet<string> bookkeeping = [Books.Purse.Name, Books.Items.Name, Books.Equipment.Name, Books.Furniture.Name,
        Books.Missions.Name, Books.Counters.Name, Books.PlayTime.Name, Books.Visits.Name, Books.Numbering.Name];

    private readonly SqliteConnection connection = Open(file);
    /// <summary>
    /// The state at the last look, by document and by thing. Count fills held only when some sum
    /// has changed.
    /// </summary>
    private Dictionary<string, long> sums = [], held = [];

    /// <summary>What has come and gone, and whether anything else has changed in return.</summary>
    public sealed record Change(Dictionary<string, long> Gained, Dictionary<string, long> Lost, bool IsAnythingElse);

    private static SqliteConnection Open(string file)
    {
        // Read-only, so that looking can't alter the data. Without pooling, disposing really
        // closes the file; a pooled connection would keep it open, and on Windows it couldn't be
        // deleted.
        var settings = new SqliteConnectionStringBuilder { DataSource = file, Mode = SqliteOpenMode.ReadOnly, Pooling = false };
        var connection = new SqliteConnection(settings.ToString());
        connection.Open();
        return connection;
    }

    /// <summary>Since the last look; null when nothing was written.</summary>
    public Change? Look()
    {
        var now = Sums();
        // Documents that have disappeared are added at the end, since the first part goes only
        // through those that exist now.
        var changed = now.Where(entry => sums.GetValueOrDefault(entry.Key) != entry.Value).Select(static entry => entry.Key)
            .Concat(sums.Keys.Except(now.Keys)).ToArray();
        sums = now;
        if (changed.Length == 0)
            return null;
        // The right side is evaluated from left to right: before takes the old counts, and only
        // then does held get the new ones. The other way round both would be the same and no
        // difference would show.
        var (before, after) = (held, held = Count());
        // Both sets of keys are needed: what is used up is missing from the new count, what has
        // just come from the old one. Missing counts as 0, so going from 5 to none gives -5, which
        // Lost shows as 5.
        var differences = before.Keys.Union(after.Keys)
            .Select(key => (Key: key, By: after.GetValueOrDefault(key) - before.GetValueOrDefault(key)))
            .Where(static entry => entry.By != 0).ToArray();
        return new(differences.Where(static entry => entry.By > 0).ToDictionary(static entry => entry.Key, static entry => entry.By),
            differences.Where(static entry => entry.By < 0).ToDictionary(static entry => entry.Key, static entry => -entry.By),
            changed.Any(static name => !bookkeeping.Contains(name)));
    }

    /// <summary>All that is stored of it, by the book's name.</summary>
    public static IEnumerable<(string Name, string Body)> Documents(string file, long account)
    {
        // As an iterator it opens the connection when the caller begins to enumerate, and closes
        // it when the loop ends or is left early.
        using var connection = Open(file);
        using var command = connection.CreateCommand();
        command.CommandText = "SELECT name, body FROM document WHERE account = $0";
        command.Parameters.AddWithValue("$0", account);
        using var rows = command.ExecuteReader();
        while (rows.Read())
            yield return (rows.GetString(0), rows.GetString(1));
    }

    private Dictionary<string, long> Sums()
    {
        using var command = connection.CreateCommand();
        command.CommandText = "SELECT name, sum FROM document WHERE account = $0";
        command.Parameters.AddWithValue("$0", account);
        using var rows = command.ExecuteReader();
        var found = new Dictionary<string, long>();
        while (rows.Read())
            found[rows.GetString(0)] = rows.GetInt64(1);
        return found;
    }

    /// <summary>
    /// A book that isn't stored yet reads as a new one, so the callers need no check for null.
    /// </summary>
    private T Read<T>(Book<T> book) where T : class, new() => store.Read<T>(account, book.Name) ?? new T();

    private Dictionary<string, long> Count()
    {
        var found = new Dictionary<string, long>();
        void Add(string what, long amount) => found[what] = found.GetValueOrDefault(what) + amount;
        // Both kinds of gems are summed as "Gem". The currency Gem itself is skipped, or it would
        // be added on top of them.
        foreach (var (type, amount) in Read(Books.Purse).CurrencyDict)
            if (type != CurrencyTypes.Gem)
                Add(type is CurrencyTypes.GemBonus or CurrencyTypes.GemPaid ? "Gem" : $"{type}", amount);
        foreach (var item in Read(Books.Items))
            Add($"Item {item.UniqueId}", item.StackCount);
        foreach (var piece in Read(Books.Furniture))
            Add($"Furniture {piece.UniqueId}", piece.StackCount);
        foreach (var piece in Read(Books.Equipment))
        {
            Add($"Equipment {piece.UniqueId}", piece.StackCount);
            // A piece of level 1 without experience counts 0, so getting one isn't taken for
            // growth.
            Add("equipment's experience", Steps(piece.Level - 1, piece.Exp) * piece.StackCount);
        }
        foreach (var student in Read(Books.Characters).Concat(Read(Books.SupportUnits)))
        {
            Add($"Character {student.UniqueId}", 1);
            Add("students' experience", Steps(student.Level, student.Exp));
            Add("students' skills",
                student.ExSkillLevel + student.PublicSkillLevel + student.PassiveSkillLevel + student.ExtraPassiveSkillLevel);
            Add("students' stars", student.StarGrade);
            Add("students' bonds", Steps(student.FavorRank, student.FavorExp));
        }
        // A star weighs as much as a hundred levels: 2 stars and level 30 make 230 steps.
        foreach (var weapon in Read(Books.Weapons))
            Add("weapons' experience", Steps(weapon.Level + 100 * weapon.StarGrade, weapon.Exp));
        // Unreceived mail counts as owned, with items under the same names as in the books, so an
        // item that moves from a mail into the bag is neither gained nor lost.
        foreach (var parcel in Read(Books.Mails).Where(static mail => mail.ReceiptDate == null)
            .SelectMany(static mail => mail.RemainParcelInfos ?? mail.ParcelInfos ?? []))
            Add(parcel.Key.Type == ParcelType.Currency ? $"{(CurrencyTypes)parcel.Key.Id}" : $"{parcel.Key.Type} {parcel.Key.Id}",
                parcel.Amount);
        // Level 5 with 30 experience becomes 500,000,030. A new level thus shows as growth even
        // when the experience starts again at 0.
        Add("account's experience", Steps(Read(Books.Account).Level, Read(Books.Account).Exp));
        return found;
    }

    /// <summary>The rest of a level is less than a level. What is used up hasn't grown yet, or is a loss.</summary>
    private static long Steps(long level, long experience) => level * 100_000_000 + experience;

    /// <summary>What no account may ever be.</summary>
    public IEnumerable<string> Faults()
    {
        // These are the counts of the last Look, so Look has to come first. The checks below read
        // the books themselves.
        foreach (var (what, amount) in held.Where(static entry => entry.Value < 0))
            yield return $"there are {amount} of {what}";
        // The 0 lets pieces that nobody wears pass the last check. It also enters owned, so a
        // thing stored with the number 0 is reported as a duplicate.
        var students = Read(Books.Characters).Select(static one => one.ServerId).Append(0).ToHashSet();
        long[] owned = [.. students, .. Read(Books.Items).Select(static item => item.ServerId),
            .. Read(Books.Equipment).Select(static piece => piece.ServerId), .. Read(Books.Furniture).Select(static piece => piece.ServerId)];
        if (owned.Length != owned.Distinct().Count())
            yield return "two things have one number";
        if (Read(Books.Equipment).Find(piece => !students.Contains(piece.BoundCharacterServerId)) is EquipmentDB lost)
            yield return $"the piece {lost.UniqueId} is worn by no student";
    }

    public void Dispose() => connection.Dispose();
}
