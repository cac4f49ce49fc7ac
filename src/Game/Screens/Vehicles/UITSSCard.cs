/*
 * Shows a support vehicle on a card and carries its clicks and selection as messages. SetData
 * fills the card from an owned vehicle or as an empty place, SetUI from the tables alone. A click
 * sends a message with the vehicle's server id, or one for an empty place. TSSCardSelectedMessage
 * comes back to the cards, and each compares the id with its own vehicle to set its mark.
 */
namespace Zorv.Screens;

/// <summary>The id is a server id.</summary>
public sealed class ClickTSSCardMessage(long uniqueId, bool isAirUnit) : BaseMessage
{
    public long UniqueId { get; } = uniqueId;

    public bool IsAirUnit { get; } = isAirUnit;
}

public sealed class ClickEmptyTSSCardMessage : BaseMessage;

/// <summary>Tells all cards and lists which vehicle is chosen. The id is a server id.</summary>
public sealed class TSSCardSelectedMessage(long uniqueId, bool selected) : BaseMessage
{
    public long UniqueId { get; } = uniqueId;

    public bool Selected { get; } = selected;
}

/// <summary>One support vehicle: owned, or as the tables know it.</summary>
public sealed class UITSSCard : UIAssetCard<TSSObject>
{
    [Bind(Optional = true)] public Picture? Image;
    [Bind(Optional = true)] public Sprite? WeaponTypeBg, WeaponType;
    [Bind(Optional = true)] public Label? LevelText, StarGradeText;
    [Bind(Optional = true)] public SceneObject[] StarGradeIconList = [];

    /// <summary>
    /// While true, SetData leaves the image alone, so SetTexture has to be called before SetData to
    /// have an effect.
    /// </summary>
    private bool curSelectTextureUse;

    public TSSObject? TSSObject { get; private set; }

    /// <summary>
    /// True after SetData even with a null vehicle, which is what lets an empty place be clicked;
    /// false after SetUI.
    /// </summary>
    public bool isMyAsset { get; private set; }

    protected override void OnCreate() => this.Hear<TSSCardSelectedMessage>(OnSelected);

    private void OnSelected(TSSCardSelectedMessage told)
    {
        // Cards without an owned vehicle have no server id to compare, so they ignore the message.
        if (TSSObject is not TSSObject vehicle)
            return;
        var isNamed = vehicle.ServerId == told.UniqueId;
        // With single choice, naming one vehicle marks its card and unmarks the others, whatever
        // the Selected flag says. With multiple choice only the named card changes, and it takes
        // the flag.
        if (!isMultiSelectable)
            Selected = isNamed;
        else if (isNamed)
            Selected = told.Selected;
    }

    /// <summary>The screen shows the portrait itself.</summary>
    public void SetTexture(bool curSelectTextureUse) => this.curSelectTextureUse = curSelectTextureUse;

    public override void SetData(TSSObject? tss, bool isMultiSelect, RewardTag rewardTag)
    {
        TSSObject = tss;
        isMyAsset = true;
        isMultiSelectable = isMultiSelect;
        ShowLook(tss != null);
        if (tss == null)
            return;
        if (!curSelectTextureUse)
            UIService.SetUITexture(Image, tss.EchelonTextureDir, "");
        UIService.SetCharacterWeaponTypeSprite(WeaponType, tss.WeaponType);
        Utility.SetText(LevelText, UIService.GetParcelLevelText(tss.Level));
        ShowStars(tss.StarGrade);
    }

    /// <summary>
    /// Shows a vehicle by its table id, with its starting grade and no level. Such a card belongs
    /// to no one, so it sends no clicks and takes no selection.
    /// </summary>
    public void SetUI(long parcelID)
    {
        TSSObject = null;
        isMyAsset = false;
        ShowLook(true);
        if (!DataManager.Need<CharacterData>().TryGetCharacterData(parcelID, out var row))
            return;
        UIService.SetTSSParcelTexture(Image, row, false, false);
        UIService.SetCharacterWeaponTypeBgSprite(WeaponTypeBg, row.Rarity);
        UIService.SetCharacterWeaponTypeSprite(WeaponType, row.WeaponType);
        // Emptied because a reused card may still show the level of an owned vehicle.
        Utility.SetText(LevelText, "");
        ShowStars(row.DefaultStarGrade);
    }

    private void ShowLook(bool isFilled)
    {
        Utility.SetActive(UIItemNormal, isFilled);
        Utility.SetActive(UIItemEmpty, !isFilled);
        // Each new content enables the card again, so a card that should be disabled has to be
        // disabled after SetData or SetUI.
        SetDisable(false);
    }

    private void ShowStars(int grade)
    {
        // Grade 3 with five icons lights indexes 0 to 2. A grade above the number of icons lights
        // them all, and the text still gives the true number.
        for (var i = 0; i < StarGradeIconList.Length; i++)
            StarGradeIconList[i].SetActive(i < grade);
        Utility.SetText(StarGradeText, $"{grade}");
    }

    public override void OnClick()
    {
        // A disabled card and one filled from the tables stay silent.
        if (!IsDisabled && isMyAsset)
            MessagingSystem.Instance.TriggerMessage(TSSObject is TSSObject vehicle
                ? new ClickTSSCardMessage(vehicle.ServerId, vehicle.IsAirUnit) : new ClickEmptyTSSCardMessage());
    }
}
