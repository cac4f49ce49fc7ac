namespace Zorv.Rules;

/// <summary>The stars of a content: up to three conditions that were met.</summary>
public readonly record struct ContentsRank(bool Condition01, bool Condition02, bool Condition03)
{
    public static readonly ContentsRank Empty;

    public ContentsRank(IReadOnlyList<bool> conditions)
        : this(conditions.ElementAtOrDefault(0), conditions.ElementAtOrDefault(1), conditions.ElementAtOrDefault(2))
    {
    }

    public int RankCount => (Condition01 ? 1 : 0) + (Condition02 ? 1 : 0) + (Condition03 ? 1 : 0);
}
