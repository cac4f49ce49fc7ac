/*
 * Carries what the tooltips show, with one class for each kind of content and no logic of its own.
 * The views receive these objects in SetDataInternal and read them there. ParcelTooltipInfo
 * extends ShortcutTooltipInfo, so both offer their openers through the same Shortcuts list.
 */
using System.Numerics;

namespace Zorv.Ui;

/// <summary>What a tooltip shows.</summary>
public abstract class TooltipInfoBase;

public sealed class DescTooltipInfo(string name, string description, ParcelKeyPair parcel) : TooltipInfoBase
{
    public string Name { get; } = name;
    public string Description { get; } = description;
    public ParcelKeyPair Parcel { get; } = parcel;
}

/// <summary>
/// The asset has to match the parcel: for a parcel of type Equipment, UIParcelStatTooltip casts it
/// to EquipmentObject.
/// </summary>
public sealed class StatParcelTooltipInfo(ParcelKeyPair parcel, AssetObjectBase asset) : TooltipInfoBase
{
    public ParcelKeyPair Parcel { get; } = parcel;
    public AssetObjectBase Asset { get; } = asset;
}

public class ShortcutTooltipInfo(List<UIOpenerBase> shortcuts) : TooltipInfoBase
{
    /// <summary>
    /// This is the caller's list, not a copy, so later changes to it show here; a subclass may put
    /// another in its place.
    /// </summary>
    public List<UIOpenerBase> Shortcuts { get; protected set; } = shortcuts;
}

public sealed class ParcelTooltipInfo(ParcelKeyPair parcel, List<UIOpenerBase> shortcuts) : ShortcutTooltipInfo(shortcuts)
{
    public ParcelKeyPair Parcel { get; } = parcel;
}

/// <summary>A `TooltipPosition` other than zero fixes where the tooltip stands from left to right.</summary>
public sealed class SkillInfoTooltipInfo(int level, bool isMaxLevel, bool applyMaxLevelColor, string skillName, string skillType,
    string description, string cost, Vector3 tooltipPosition)
    : TooltipInfoBase
{
    public readonly bool IsMaxLevel = isMaxLevel;
    public readonly bool ApplyMaxLevelColor = applyMaxLevelColor;

    public int Level { get; } = level;
    public string SkillName { get; } = skillName;
    public string SkillType { get; } = skillType;
    public string Description { get; } = description;
    public string Cost { get; } = cost;
    public Vector3 TooltipPosition { get; } = tooltipPosition;
}
