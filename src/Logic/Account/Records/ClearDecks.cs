/*
 * Records the team that cleared a stage and sums it up. The deck adds up the counts and levels of
 * its echelons, and each echelon adds up its main characters, supporters and the single TSS
 * character. Totals are recomputed on every read, and missing lists count as empty.
 */
namespace Zorv.Accounts;

public class ClearDeckDB
{
    public long StageId { get; set; }
    public string? NickName { get; set; }
    public int AccountLevel { get; set; }
    public int Score { get; set; }
    public bool Star1Flag { get; set; }
    public bool Star2Flag { get; set; }
    public bool Star3Flag { get; set; }
    public List<ClearDeckEchelonDB>? ClearDeckEchelonDBs { get; set; }

    /// <summary>
    /// Each flag counts alone, so the first and third without the second give 2.
    /// </summary>
    public int StarCount => (Star1Flag ? 1 : 0) + (Star2Flag ? 1 : 0) + (Star3Flag ? 1 : 0);
    public int TotalCharacterCount => Echelons.Sum(echelon => echelon.TotalCharacterCount);
    public int TotalCharacterLevelSum => Echelons.Sum(echelon => echelon.TotalCharacterLevelSum);

    /// <summary>
    /// Every deck total goes through here, so a null list or a null echelon adds nothing.
    /// </summary>
    private IEnumerable<ClearDeckEchelonDB> Echelons => (ClearDeckEchelonDBs ?? []).Where(echelon => echelon != null);

    /// <summary>
    /// A set, so a character used in two echelons appears once here but twice in
    /// TotalCharacterCount.
    /// </summary>
    public HashSet<long> GetCharacterIds() => [.. Echelons.SelectMany(echelon => echelon.GetCharacterIds())];
}

public class ClearDeckEchelonDB
{
    public long CharacterIdLeader { get; set; }
    public List<ClearDeckCharacter>? MainCharacters { get; set; }
    public List<ClearDeckCharacter>? SupporterCharacters { get; set; }
    public ClearDeckCharacter? TSSCharacter { get; set; }

    public int MainCharacterCount => MainCharacters?.Count ?? 0;
    public int SupporterCharacterCount => SupporterCharacters?.Count ?? 0;
    /// <summary>
    /// Counts list entries, plus one if there is a TSS character: 4 main and 2 supporters with one
    /// make 7.
    /// </summary>
    public int TotalCharacterCount => MainCharacterCount + SupporterCharacterCount + (TSSCharacter == null ? 0 : 1);
    /// <summary>
    /// A null entry adds 0, and a null list gives 0.
    /// </summary>
    public int MainCharacterLevelSum => MainCharacters?.Sum(character => character?.Level ?? 0) ?? 0;
    public int SupporterCharacterLevelSum => SupporterCharacters?.Sum(character => character?.Level ?? 0) ?? 0;
    public int TotalCharacterLevelSum => MainCharacterLevelSum + SupporterCharacterLevelSum + (TSSCharacter?.Level ?? 0);

    public HashSet<long> GetCharacterIds() =>
        [.. (MainCharacters ?? []).Concat(SupporterCharacters ?? []).Append(TSSCharacter).Where(character => character != null)
            .Select(character => character!.CharacterId)];
}

public class ClearDeckCharacter
{
    public long CharacterId { get; set; }
    public int Level { get; set; }
    public int StarGrade { get; set; }
}
