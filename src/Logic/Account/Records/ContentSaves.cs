/*
 * Holds the saved state of a stage in progress, with one record class per kind of content. The
 * base class carries the common fields, and each concrete record states its kind through the
 * ContentType property. That property is written with the record and is what the converter looks
 * at when reading: it loads the JSON object, turns the kind into a class through RecordOf and
 * fills an instance of it. A new kind therefore needs both a record class and an entry in
 * RecordOf.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Zorv.Accounts;

/// <summary>A stage in progress.</summary>
[WireNamespace("Zorv.GameLogic.DBModel")]
public abstract class ContentSaveDB
{
    public long AccountServerId { get; set; }
    public DateTime CreateTime { get; set; }
    public long StageUniqueId { get; set; }
    public long LastEnterStageEchelonNumber { get; set; }
    /// <summary>
    /// May be null, so check before going through it.
    /// </summary>
    public List<ParcelInfo>? StageEntranceFee { get; set; }
    public long TacticClearTimeMscSum { get; set; }
    public long AccountLevelWhenCreateDB { get; set; }
    public string? BIEchelon { get; set; }
    public string? BIEchelon1 { get; set; }
    public string? BIEchelon2 { get; set; }
    public string? BIEchelon3 { get; set; }
    public string? BIEchelon4 { get; set; }

    /// <summary>
    /// Has no setter: the class decides the kind, and the value in the JSON serves to choose the
    /// class.
    /// </summary>
    public abstract ContentType ContentType { get; }
}

public class CampaignSubStageSaveDB : ContentSaveDB
{
    public override ContentType ContentType => ContentType.CampaignSubStage;
}

public class CampaignExtraStageSaveDB : ContentSaveDB
{
    public override ContentType ContentType => ContentType.CampaignExtraStage;
}

public class CampaignTutorialStageSaveDB : ContentSaveDB
{
    public override ContentType ContentType => ContentType.CampaignTutorialStage;
}

/// <summary>
/// Derives from the campaign sub stage record, so a type test for that class also matches this one.
/// Compare ContentType to tell them apart.
/// </summary>
public class EventContentSubStageSaveDB : CampaignSubStageSaveDB
{
    public override ContentType ContentType => ContentType.EventContentSubStage;
}

public class EventContentMainGroundStageSaveDB : CampaignSubStageSaveDB
{
    public override ContentType ContentType => ContentType.EventContentMainGroundStage;
}

public class EventContentStoryStageSaveDB : CampaignSubStageSaveDB
{
    public override ContentType ContentType => ContentType.EventContentStoryStage;
}

public class SchoolDungeonStageSaveDB : ContentSaveDB
{
    public override ContentType ContentType => ContentType.SchoolDungeon;
}

public class WeekDungeonSaveDB : ContentSaveDB
{
    public override ContentType ContentType => ContentType.WeekDungeon;
    public WeekDungeonType WeekDungeonType { get; set; }
    public int Seed { get; set; }
    public int Sequence { get; set; }
}

/// <summary>
/// Adds the tile, the difficulty and the echelon choice to the common fields; the event object's id
/// and the assist character may be null.
/// </summary>
public class ConquestStageSaveDB : ContentSaveDB
{
    public override ContentType ContentType => ContentType.Conquest;
    public long? ConquestEventObjectDBId { get; set; }
    public long EventContentId { get; set; }
    public StageDifficulty Difficulty { get; set; }
    public long TileUniqueId { get; set; }
    public long TilePresetId { get; set; }
    public ConquestTileType ConquestTileType { get; set; }
    public bool UseManageEchelon { get; set; }
    public AssistCharacterDB? AssistCharacterDB { get; set; }
    public int EchelonSlotType { get; set; }
    public int EchelonSlotIndex { get; set; }
}

/// <summary>
/// Not a stage save: it has no ContentType, and the converter does not handle it.
/// </summary>
public class StrategyObjectHistoryDB
{
    public long AccountId { get; set; }
    public long StrategyObjectId { get; set; }
}

/// <summary>Reads a save as the record that its "ContentType" names; a kind without a record gives none.</summary>
public class ContentSaveConverter : JsonConverter<ContentSaveDB>
{
    /// <summary>
    /// Leaves writing to the serializer's default, which includes the read-only ContentType that
    /// ReadJson depends on.
    /// </summary>
    public override bool CanWrite => false;

    public override ContentSaveDB? ReadJson(JsonReader reader, Type objectType, ContentSaveDB? existingValue, bool hasExistingValue,
        JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null)
            return null;
        // The whole object must be loaded first, because its kind may stand after other fields and
        // the class has to be known before any of them can be filled.
        var save = JObject.Load(reader);
        // Accepts a name in any letter case or a number as text. The outcome is not checked: if
        // the field is missing or unreadable, type stays at the enum's zero value and RecordOf
        // decides.
        Enum.TryParse<ContentType>(save[nameof(ContentSaveDB.ContentType)]?.ToString(), ignoreCase: true, out var type);
        return RecordOf(type) is Type record ? (ContentSaveDB?)save.ToObject(record, serializer) : null;
    }

    /// <summary>
    /// Not reached by the serializer while CanWrite is false.
    /// </summary>
    public override void WriteJson(JsonWriter writer, ContentSaveDB? value, JsonSerializer serializer) => throw new NotSupportedException();

    /// <summary>
    /// Matches the exact kind, so event stages get their own class and not the campaign class they
    /// derive from.
    /// </summary>
    public static Type? RecordOf(ContentType type) => type switch
    {
        ContentType.CampaignMainStage => typeof(CampaignMainStageSaveDB),
        ContentType.CampaignSubStage => typeof(CampaignSubStageSaveDB),
        ContentType.WeekDungeon => typeof(WeekDungeonSaveDB),
        ContentType.EventContentMainStage => typeof(EventContentMainStageSaveDB),
        ContentType.EventContentSubStage => typeof(EventContentSubStageSaveDB),
        ContentType.CampaignTutorialStage => typeof(CampaignTutorialStageSaveDB),
        ContentType.EventContentMainGroundStage => typeof(EventContentMainGroundStageSaveDB),
        ContentType.SchoolDungeon => typeof(SchoolDungeonStageSaveDB),
        ContentType.Conquest => typeof(ConquestStageSaveDB),
        ContentType.EventContentStoryStage => typeof(EventContentStoryStageSaveDB),
        ContentType.CampaignExtraStage => typeof(CampaignExtraStageSaveDB),
        ContentType.StoryStrategyStage => typeof(StoryStrategyStageSaveDB),
        _ => null,
    };
}
