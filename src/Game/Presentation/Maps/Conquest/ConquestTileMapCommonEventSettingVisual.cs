/*
 * Holds the editable switches and display order numbers for a conquest map's standard events. On
 * creation the setting component makes one child object per event type and hands itself to it. The
 * two kinds of value travel differently: switches live in the component's own fields and reach the
 * shared setting through Save, while a child's order number is written to that setting at once.
 * Call Load after filling or replacing the setting, since Save would otherwise overwrite its
 * switches with the fields' values.
 */
namespace Zorv.Presentation;

/// <summary>Which standard events a map has. Each has a child of its own, so that it is numbered among the map's own ones.</summary>
public sealed class ConquestTileMapCommonEventSettingVisual : Behaviour
{
    /// <summary>
    /// The children look this up through their parent at each access, so a replaced instance is
    /// used by them at once, while the switches below stay as they were until Load.
    /// </summary>
    public ConquestTileMapCommonEventSetting ConquestTileMapCommonEventSetting = new();
    /// <summary>
    /// Starting values for a new map: the first four events are on, the rest off.
    /// </summary>
    public bool TileConquer = true, TileUpgrade = true, BossOpen = true, StepComplete = true, MassErosion, Erosion, ErosionRemove,
        UnexpectedEvent;

    protected override void OnCreate()
    {
        // GetValues goes by ascending value, so the children are created from TileConquer to
        // UnexpectedEvent. Initialize must follow before a child's order is read or set, because
        // both go through the parent it stores.
        foreach (var type in Enum.GetValues<ConquestCommonEventDisplayOrderVisual.CommonEventType>())
            new SceneObject($"{type}", Transform).AddComponent<ConquestCommonEventDisplayOrderVisual>().Initialize(this, type);
    }

    /// <summary>The orders are written by the children.</summary>
    public void Save()
    {
        var setting = ConquestTileMapCommonEventSetting;
        setting.TileConquer = TileConquer;
        setting.TileUpgrade = TileUpgrade;
        setting.BossOpen = BossOpen;
        setting.StepComplete = StepComplete;
        setting.MassErosion = MassErosion;
        setting.Erosion = Erosion;
        setting.ErosionRemove = ErosionRemove;
        setting.UnexpectedEvent = UnexpectedEvent;
    }

    public void Load()
    {
        var setting = ConquestTileMapCommonEventSetting;
        TileConquer = setting.TileConquer;
        TileUpgrade = setting.TileUpgrade;
        BossOpen = setting.BossOpen;
        StepComplete = setting.StepComplete;
        MassErosion = setting.MassErosion;
        Erosion = setting.Erosion;
        ErosionRemove = setting.ErosionRemove;
        UnexpectedEvent = setting.UnexpectedEvent;
    }
}

/// <summary>A standard event's place in the order, whether the map has it or not.</summary>
public sealed class ConquestCommonEventDisplayOrderVisual : ConquestEventDisplayOrderVisual
{
    /// <summary>
    /// The names become the names of the child objects. A new member also needs a case in
    /// SetDisplayOrder and GetDisplayOrder: without them it would use up one number, store nothing
    /// and read back as Last.
    /// </summary>
    public enum CommonEventType
    {
        TileConquer = 0,
        TileUpgrade = 1,
        BossOpen = 2,
        StepComplete = 3,
        MassErosion = 4,
        Erosion = 5,
        ErosionRemove = 6,
        UnexpectedEvent = 7,
    }

    public ConquestTileMapCommonEventSettingVisual commonEventSettingVisual = null!;
    public CommonEventType commonEventType;

    private ConquestTileMapCommonEventSetting Setting => commonEventSettingVisual.ConquestTileMapCommonEventSetting;

    public void Initialize(ConquestTileMapCommonEventSettingVisual commonEventSettingVisual, CommonEventType commonEventType)
    {
        this.commonEventSettingVisual = commonEventSettingVisual;
        this.commonEventType = commonEventType;
    }

    /// <summary>
    /// The switch binds tighter than the plus, so the width is added to displayOrder. StepComplete
    /// given 10 stores 10 and passes on 13; MassErosion given 13 then passes on 15. A value outside
    /// the enum passes its number on unchanged.
    /// </summary>
    public override void SetDisplayOrder(int displayOrder, out int nextOrder)
    {
        // As many numbers as it shows things.
        nextOrder = displayOrder + commonEventType switch
        {
            CommonEventType.StepComplete => 3,
            CommonEventType.MassErosion or CommonEventType.Erosion => 2,
            _ when Enum.IsDefined(commonEventType) => 1,
            _ => 0,
        };
        // Just the first number of a range is stored; the others are reserved by the gap up to
        // nextOrder.
        switch (commonEventType)
        {
            case CommonEventType.TileConquer:
                Setting.TileConquerDisplayOrder = displayOrder;
                break;
            case CommonEventType.TileUpgrade:
                Setting.TileUpgradeDisplayOrder = displayOrder;
                break;
            case CommonEventType.BossOpen:
                Setting.BossOpenDisplayOrder = displayOrder;
                break;
            case CommonEventType.StepComplete:
                Setting.StepCompleteDisplayOrder = displayOrder;
                break;
            case CommonEventType.MassErosion:
                Setting.MassErosionDisplayOrder = displayOrder;
                break;
            case CommonEventType.Erosion:
                Setting.ErosionDisplayOrder = displayOrder;
                break;
            case CommonEventType.ErosionRemove:
                Setting.ErosionRemoveDisplayOrder = displayOrder;
                break;
            case CommonEventType.UnexpectedEvent:
                Setting.UnexpectedEventDisplayOrder = displayOrder;
                break;
        }
    }

    /// <summary>
    /// Reads back what SetDisplayOrder stored, and falls back to Last for a value outside the enum.
    /// </summary>
    public override int GetDisplayOrder() => commonEventType switch
    {
        CommonEventType.TileConquer => Setting.TileConquerDisplayOrder,
        CommonEventType.TileUpgrade => Setting.TileUpgradeDisplayOrder,
        CommonEventType.BossOpen => Setting.BossOpenDisplayOrder,
        CommonEventType.StepComplete => Setting.StepCompleteDisplayOrder,
        CommonEventType.MassErosion => Setting.MassErosionDisplayOrder,
        CommonEventType.Erosion => Setting.ErosionDisplayOrder,
        CommonEventType.ErosionRemove => Setting.ErosionRemoveDisplayOrder,
        CommonEventType.UnexpectedEvent => Setting.UnexpectedEventDisplayOrder,
        _ => Last,
    };
}
