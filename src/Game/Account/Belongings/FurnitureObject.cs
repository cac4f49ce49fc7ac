/*
 * Joins a furniture record from the server with its table row and holds the placement that can be
 * changed locally before it is sent back. The record constructor runs the row constructor first
 * and then CopyPropertyFromDB; Update repeats only the copying, since the row is fixed at
 * construction. Rotate and MoveTo change the position and rotation here but leave DB as it was,
 * and ToDB builds a new record from the current values. Getters that need the row ask HasRow first
 * and give a default without it.
 */
namespace Zorv.Accounts;

/// <summary>One stack of furniture, stored or standing in the cafe.</summary>
public sealed partial class FurnitureObject : StackObject
{
    public const long InvalidId = int.MinValue;

    public enum FurnitureTimelineType
    {
        Req = 0,
        Add = 1,
        Make = 2,
        Only = 3,
    }

    public FurnitureObject(FurnitureDB db) : this(db.ServerId, DataManager.Get<CafeData>()?.GetFurniture(db.UniqueId) ?? default)
    {
        // Set here again because the row constructor returns early when the tables have no such
        // furniture. Such a piece thus still carries its unique id.
        UniqueId = db.UniqueId;
        CopyPropertyFromDB(db);
    }

    /// <summary>One that is only looked at.</summary>
    public FurnitureObject(long serverId, FurnitureExcel excel)
    {
        ServerId = serverId;
        FurnitureExcel = excel;
        if (!HasRow)
            return;
        UniqueId = excel.Id;
        Rarity = excel.Rarity;
        Tier = excel.Tier;
        StarGrade = excel.StarGradeInit;
    }

    public FurnitureDB? DB { get; private set; }

    public FurnitureExcel FurnitureExcel { get; }

    public override bool HasRow => !FurnitureExcel.IsEmpty;

    public override bool IsStackable => HasRow && FurnitureExcel.StackableMax > 0;

    /// <summary>
    /// The pattern is also false while DB is null, as it is for a piece built from a row alone.
    /// </summary>
    public override bool IsFreeMaterial => DB is { CanConsume: true };

    public override int MaxStarGrade => HasRow ? FurnitureExcel.StarGradeInit : 0;

    public override string TextureDir => HasRow ? FurnitureExcel.Icon ?? "" : "";

    public override string Name => LocalizedName(ParcelType.Furniture);

    public override string Description => LocalizedDescription(ParcelType.Furniture);

    public FurnitureCategory Category => HasRow ? FurnitureExcel.Category : default;

    public FurnitureSubCategory SubCategory => HasRow ? FurnitureExcel.SubCategory : default;

    public long SetGroupId => HasRow ? FurnitureExcel.SetGroudpId : 0;

    public bool ReverseRotation => HasRow && FurnitureExcel.ReverseRotation;

    public bool IsFloorDecoration => HasRow && SubCategory == FurnitureSubCategory.FloorDecoration;

    public bool IsWallDecoration => HasRow && SubCategory == FurnitureSubCategory.WallDecoration;

    public bool IsInterior => HasRow && Category == FurnitureCategory.Interiors;

    public bool IsMaxStack => HasRow && StackCount >= FurnitureExcel.StackableMax;

    public string VisualObjectName => $"ServerId:{ServerId}(UniqueId:{UniqueId})";

    /// <summary>Whether visitors have something to do with it.</summary>
    public bool CanInteractFurniture => HasRow && FurnitureExcel.CafeCharacterStateReqLength + FurnitureExcel.CafeCharacterStateAddLength
        + FurnitureExcel.CafeCharacterStateMakeLength + FurnitureExcel.CafeCharacterStateOnlyLength > 0;

    /// <summary>
    /// Null until first asked for, then kept. It can't go stale through Update, because
    /// FurnitureExcel has no setter. Callers get the same list instance each time, so changing it
    /// would change it for them all.
    /// </summary>
    private List<(FurnitureTimelineType Type, string State)>? availableCharacterStates;

    /// <summary>What visitors can do with it, by the names of their states.</summary>
    public List<(FurnitureTimelineType Type, string State)> AvailableCharacterStates => availableCharacterStates ??= HasRow ?
    [
        .. States(FurnitureTimelineType.Req, FurnitureExcel.GetCafeCharacterStateReqArray()),
        .. States(FurnitureTimelineType.Add, FurnitureExcel.GetCafeCharacterStateAddArray()),
        .. States(FurnitureTimelineType.Make, FurnitureExcel.GetCafeCharacterStateMakeArray()),
        .. States(FurnitureTimelineType.Only, FurnitureExcel.GetCafeCharacterStateOnlyArray()),
    ] : [];

    /// <summary>
    /// Names are trimmed and lower-cased, and blank ones dropped: " Sit " becomes "sit", and "  "
    /// vanishes.
    /// </summary>
    private static IEnumerable<(FurnitureTimelineType, string)> States(FurnitureTimelineType type, string[] names) =>
        names.Select(static name => name.Trim().ToLowerInvariant()).Where(static name => name.Length > 0).Select(name => (type, name));

    /// <summary>
    /// Compares exactly, so the names asked for have to be trimmed and in lower case already.
    /// Without a row there are no states and the answer is false.
    /// </summary>
    public bool CanAttachStateAny(IEnumerable<string> states) =>
        states.Any(asked => AvailableCharacterStates.Exists(offered => offered.State == asked));

    public void Update(FurnitureDB db)
    {
        if (db.ServerId == ServerId)
            CopyPropertyFromDB(db);
    }

    private void CopyPropertyFromDB(FurnitureDB db)
    {
        DB = db;
        // Rotation, position and location from the record overwrite local ones, so a move that
        // hasn't been sent yet is lost when a record arrives.
        RotationDegree = db.Rotation;
        Position = new(db.PositionX, db.PositionY);
        Location = db.Location;
        // The tags are null while the cafe tables aren't loaded.
        Take(db, DataManager.Get<CafeData>()?.GetFurnitureTags(db.UniqueId));
    }

    /// <summary>As it stands now, for the server.</summary>
    public FurnitureDB ToDB() => new()
    {
        ServerId = ServerId,
        UniqueId = UniqueId,
        StackCount = StackCount,
        Location = Location,
        PositionX = Position.X,
        PositionY = Position.Y,
        Rotation = RotationDegree,
    };

    public override string ToString() =>
        $"{base.ToString()}@[Location:{Location}/PosX:{Position.X}/PosY:{Position.Y}/Rotation:{RotationDegree}]";
}
