using Newtonsoft.Json.Linq;

namespace Zorv.Accounts;

/// <summary>
/// One thing that the player owns: the server's record of it joined with its rows. Most kinds have no levels and feed nothing.
/// </summary>
public abstract class AssetObjectBase
{
    /// <summary>Names it among the things of its kind.</summary>
    public long ServerId { get; set; }

    /// <summary>The row of its table.</summary>
    public long UniqueId { get; set; }

    public Rarity Rarity { get; set; }

    public long Tier { get; set; }

    public int StarGrade { get; set; }

    public int Level { get; set; }

    /// <summary>Since the level began.</summary>
    public long Exp { get; set; }

    public int TranscendenceCount { get; set; }

    public bool IsNew { get; set; }

    /// <summary>The player protects it from being used up.</summary>
    public bool IsLocked { get; set; }

    public int MaxLevel { get; set; }

    /// <summary>What doesn't lie in stacks counts as one.</summary>
    public virtual long StackCount { get; set; } = 1;

    public bool IsMaxLevel => Level == MaxLevel;

    /// <summary>One that is not valid is kept but not found.</summary>
    public virtual bool IsValid => true;

    /// <summary>Without its row it can neither be shown nor used. Lists pass over such records.</summary>
    public virtual bool HasRow => true;

    public virtual bool HasLevel => false;

    public virtual bool IsStackable => false;

    public virtual bool CanBeConsumed => false;

    /// <summary>Whether a recipe may take it: nothing locked, worn, placed or expired.</summary>
    public virtual bool IsFreeMaterial => CanBeConsumed;

    public virtual int MaxStarGrade => 1;

    public virtual CurrencyTypes LevelUpFeedCostCurrency => CurrencyTypes.Invalid;

    public virtual long LevelUpFeedCostAmount => 0;

    /// <summary>What one unit gives when it is fed to something else.</summary>
    public virtual long LevelUpFeedExp => 0;

    public virtual string TypeSprite => "Card_Tag_";

    public virtual string TextureDir => "";

    /// <summary>In the game's language.</summary>
    public virtual string Name => "";

    public virtual string Description => "";

    public virtual bool CanLevelUp() => false;

    public virtual bool CanTranscendence() => false;

    public virtual float GetExpRatio() => 0;

    public virtual long GetTotalExpBaseToCurExp() => 0;

    public virtual long GetTotalExpBaseLevelToMaxLevel() => 0;

    public virtual long GetLevelUpCurrencyRequiredCost(long feedExp) => 0;

    protected string LocalizedName(ParcelType type) => DataManager.Get<LocalizeEtcData>()?.GetName(type, UniqueId) ?? "";

    protected string LocalizedDescription(ParcelType type) => DataManager.Get<LocalizeEtcData>()?.GetDescription(type, UniqueId) ?? "";

    /// <summary>0 where a level needs none, as the last one does.</summary>
    protected static float Ratio(long exp, long needed) => needed > 0 ? (float)exp / needed : 0;

    protected static string ExpText(long exp, long needed, bool showMax) => showMax ? $"{exp}/{needed}" : $"{exp}";

    public override string ToString() => $"\"name\":\"{Name}\",\"DB\":{ServerId},\"Excel\":{UniqueId}";

    public virtual JObject ToJObject() => new()
    {
        ["name"] = Name,
        ["DB"] = ServerId,
        ["Excel"] = UniqueId,
    };
}
