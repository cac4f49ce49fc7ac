/*
 * Draws a character's portrait and keeps the selection of cards and lists in step through
 * messages. A card is filled in one of three ways: SetData for an owned character, SetUI for a
 * table id, SetUITextureOnly for a bare picture. They share ShowLook and the small helpers, and
 * since cards are reused, each has to undo what another may have hidden. A touch only sends a
 * click message; the highlight changes when a CharacterCardSelectedMessage comes back. Cards then
 * redraw themselves, while the lists update CurSelected, from which rows are filled when they
 * scroll into view.
 */
namespace Zorv.Ui;

/// <summary>A card was touched. The id is the character's server id.</summary>
public sealed class ClickCharacterCardMessage(long uniqueId) : BaseMessage
{
    public long UniqueId { get; } = uniqueId;
}

/// <summary>An empty place for a character was touched.</summary>
public sealed class ClickEmptyCharacterCardMessage : BaseMessage;

/// <summary>Screens tell all cards and lists which character is selected now, by server id.</summary>
public sealed class CharacterCardSelectedMessage(long uniqueId, bool selected) : BaseMessage
{
    public long UniqueId { get; } = uniqueId;

    public bool Selected { get; } = selected;
}

/// <summary>The small portrait of one character: owned, known by her table id alone, or only a picture.</summary>
public sealed class UICharacterCard : UIAssetCard<CharacterObject>
{
    private const string PulseClip = "UIAni_CharacterCardTween";

    [Bind(Optional = true)] public Sprite? BulletTypeBg, RarityBg;
    [Bind] public Picture Image = null!;
    [Bind(Optional = true)] public Sprite? WeaponTypeBg, WeaponType, TacticRole;
    [Bind] public Label LevelText = null!;
    [Bind(Optional = true)] public Label? StarGradeText;
    [Bind(Optional = true)] public SceneObject? StarGradeObject;
    [Bind(Optional = true)]
    public SceneObject? LeaderMark, ReadyMark, UsingMark, BlackListMark, PresetDimMark, AssistMark, WeaponMark,
        MulliganMark, MulliganEffectObject;
    [Bind(Optional = true)] public ClipPlayer? WeaponMountedAnim;

    /// <summary>
    /// Lets Update pose the pulse. It stays false on a card that lacks the mark or the clip player.
    /// </summary>
    private bool hasWeapon;
    private TouchArea? col;

    public CharacterObject? CharacterObject { get; set; }

    /// <summary>Only cards of owned characters report touches.</summary>
    public bool isMyAsset { get; set; }

    protected override void OnCreate() => this.Hear<CharacterCardSelectedMessage>(OnSelected);

    private void OnSelected(CharacterCardSelectedMessage told)
    {
        // Cards without a character have no server id to compare, so they keep their state.
        if (CharacterObject is not CharacterObject character)
            return;
        // In single selection a message about 7 lights card 7 and puts out card 5, so the old
        // choice needs no message of its own. In multiple selection only the named card changes.
        if (!isMultiSelectable)
            Selected = told.UniqueId == character.ServerId;
        else if (told.UniqueId == character.ServerId)
            Selected = told.Selected;
    }

    public TouchArea GetCollider() => col != null ? col : col = GetOrAddComponent<TouchArea>();

    public override void OnClick()
    {
        if (IsDisabled || !isMyAsset)
            return;
        // An owned card without a character reports an empty place, which lets a screen offer to
        // fill it.
        MessagingSystem.Instance.TriggerMessage(CharacterObject is CharacterObject character
            ? new ClickCharacterCardMessage(character.ServerId) : new ClickEmptyCharacterCardMessage());
    }

    private void ShowLook(bool isFilled)
    {
        Utility.SetActive(UIItemNormal, isFilled);
        Utility.SetActive(UIItemEmpty, !isFilled);
        // Passing false doesn't clear CharacterObject, so this is harmless to a card that is being
        // filled.
        SetDisable(false);
    }

    /// <summary>
    /// Disabling also forgets the character, so later selection messages pass the card by. Enabling
    /// doesn't bring it back; SetData has to be called again.
    /// </summary>
    public override void SetDisable(bool bShow)
    {
        base.SetDisable(bShow);
        if (bShow)
            CharacterObject = null;
    }

    public override void SetData(CharacterObject? character, bool isMultiSelect, RewardTag rewardTag)
    {
        isMyAsset = true;
        // Must be stored before the row sets Selected, which chooses its indicator by it.
        isMultiSelectable = isMultiSelect;
        ShowLook(character != null);
        CharacterObject = character;
        if (character == null)
            return;
        ShowRow(character.CharacterExcel);
        UIService.SetCharacterParcelTexture(Image, character.TextureDir, false);
        LevelText.Text = UIService.GetParcelLevelText(character.Level);
        // An assist character's weapon comes with AssistDB and counts only if both its star grade
        // and its level are above 0. Missing assist data fails the pattern and means no weapon.
        PlayWeaponMarkDirecting(character.HasWeapon || character.AssistDB?.WeaponDB is { StarGrade: > 0, Level: > 0 });
        ShowStars(character.StarGrade);
        ShowTag(rewardTag, ParcelType.Character, character.UniqueId);
        // A reused card would otherwise keep this mark from its last use. The marks in
        // DisableAllMark other than this one are left to the screens.
        SetMulliganMark(false);
    }

    /// <summary>As the tables know her. A star grade below 0 is the one that she begins with.</summary>
    public void SetUI(ParcelType type, long parcelID, int starGrade, bool textureOnly, RewardTag rewardTag)
    {
        isMyAsset = false;
        ShowLook(true);
        PlayWeaponMarkDirecting(false);
        SetMulliganMark(false);
        // Other parcel types and ids without a table row end here, before any row data is read.
        if (type is not (ParcelType.Character or ParcelType.TSS)
            || !DataManager.Need<CharacterData>().TryGetCharacterData(parcelID, out var row))
            return;
        ShowRow(row);
        if (type == ParcelType.TSS)
            UIService.SetTSSParcelTexture(Image, row, false, false);
        else
            UIService.SetCharacterParcelTexture(Image, row.TextureDir, false);
        // Must follow ShowRow, which turns this background on; for a TSS it is turned off again.
        if (WeaponTypeBg != null)
            WeaponTypeBg.Enabled = type == ParcelType.Character;
        LevelText.Text = "";
        if (textureOnly)
        {
            // Undoes what ShowRow has just switched on, and the return skips the stars and the
            // reward tag.
            HideTexts();
            return;
        }
        // A starGrade of -1 shows the row's DefaultStarGrade, while 0 is shown as 0.
        ShowStars(starGrade < 0 ? row.DefaultStarGrade : starGrade);
        ShowTag(rewardTag, type, parcelID);
    }

    public void SetUITextureOnly(string texturePath)
    {
        isMyAsset = false;
        ShowLook(true);
        UIService.SetUITexture(Image, texturePath, "");
        // These sprites get their content from a table row, and a bare picture has none. ShowRow
        // enables them when the card is used for a character again.
        foreach (var sprite in new[] { RarityBg, WeaponTypeBg, WeaponType })
            if (sprite != null)
                sprite.Enabled = false;
        LevelText.Text = "";
        UIService.SetCharacterBulletTypeBg(BulletTypeBg, BulletType.None);
        HideTexts();
    }

    /// <summary>
    /// The counterpart of the first half of ShowRow: whatever is hidden here has to be shown again
    /// there, or a reused card would lack it.
    /// </summary>
    private void HideTexts()
    {
        Utility.SetActive(StarGradeObject, false);
        if (TacticRole != null)
            TacticRole.SceneObject.SetActive(false);
    }

    private void ShowRow(CharacterExcel row)
    {
        // A reused card may have been only a picture.
        foreach (var sprite in new[] { RarityBg, WeaponTypeBg, WeaponType })
            if (sprite != null)
                sprite.Enabled = true;
        if (TacticRole != null)
            TacticRole.SceneObject.SetActive(true);
        Utility.SetActive(StarGradeObject, true);
        if (row.IsEmpty)
            return;
        UIService.SetCharacterBulletTypeBg(BulletTypeBg, row.BulletType);
        UIService.SetCharacterWeaponTypeBgSprite(WeaponTypeBg, row.Rarity);
        UIService.SetCharacterWeaponTypeSprite(WeaponType, row.WeaponType);
        UIService.SetCharacterTacticRoleSprite(TacticRole, row.TacticRole);
    }

    private void ShowStars(int grade)
    {
        if (StarGradeText != null)
            StarGradeText.Text = $"{grade}";
    }

    private void ShowTag(RewardTag tag, ParcelType type, long id)
    {
        if (ParcelRewardTag != null)
            ParcelRewardTag.Refresh(tag, type, id);
    }

    // Marks that screens switch.

    public void DisableAllMark()
    {
        // LeaderMark and WeaponMark aren't touched here.
        foreach (var mark in new[] { UsingMark, ReadyMark, BlackListMark, PresetDimMark, AssistMark, MulliganMark })
            Utility.SetActive(mark, false);
    }

    public void SetMulliganMark(bool active) => Utility.SetActive(MulliganMark, active);

    /// <summary>The clip itself shows the mark.</summary>
    public void PlayWeaponMarkDirecting(bool hasWeapon)
    {
        if (WeaponMark == null || WeaponMountedAnim == null)
            return;
        this.hasWeapon = hasWeapon;
        // With a weapon, recording the flag is enough, since Update poses the clip from then on.
        if (hasWeapon)
            return;
        // The clip is put back to its start before the mark is hidden. The other way round,
        // sampling could show the mark again.
        Utility.SampleAnimation(WeaponMountedAnim, PulseClip, 0);
        WeaponMark.SetActive(false);
    }

    /// <summary>Posed by the clock instead of played, so that all cards pulse together.</summary>
    protected override void Update()
    {
        // At a clock of 7 seconds a clip of length 2 stands at 7 % 2 / 2 = 0.5 on every card that
        // pulses. The Length test keeps the division from meeting zero.
        if (hasWeapon && WeaponMountedAnim?[PulseClip] is { Length: > 0 } state)
            Utility.SampleAnimation(WeaponMountedAnim, PulseClip, Time.UnscaledNow % state.Length / state.Length);
    }
}

/// <summary>Keeps a list's selection in step with what screens tell all cards.</summary>
internal static class CardSelection
{
    /// <summary>
    /// Changes the given list in place. Adding 7 to 3 and 5 gives 3, 5, 7 in multiple selection and
    /// just 7 in single selection; removing an id that isn't there changes nothing.
    /// </summary>
    public static void Follow(List<long> selected, bool isMultiSelect, long id, bool isSelected)
    {
        if (!isSelected)
        {
            selected.Remove(id);
            return;
        }
        if (!isMultiSelect)
            selected.Clear();
        // Keeps an id from entering twice, since Remove takes out one entry and a second would
        // stay selected.
        if (!selected.Contains(id))
            selected.Add(id);
    }
}

/// <summary>The player's characters in one row.</summary>
public sealed class UICharacterList_1D : UIAssetObjectList_1D<CharacterObject>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        // CurSelected is read when the message arrives, so the handler also works after SetData
        // has put another list in its place.
        this.Hear<CharacterCardSelectedMessage>(told => CardSelection.Follow(CurSelected, IsMultiSelectable, told.UniqueId, told.Selected));
    }

    protected override List<CharacterObject> GetDataList() => ZorvAccount.Instance.CharacterInventory.GetList(true, true);
}

/// <summary>The player's characters in a grid.</summary>
public sealed class UICharacterList_2D : UIAssetObjectList_2D<CharacterObject>
{
    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<CharacterCardSelectedMessage>(told =>
        {
            CardSelection.Follow(CurSelected, IsMultiSelectable, told.UniqueId, told.Selected);
            // Refreshes only the counter; visible cards hear the same message and redraw their own
            // highlight.
            SetUI();
        });
    }

    protected override List<CharacterObject> GetDataList() => ZorvAccount.Instance.CharacterInventory.GetList(true, true);
}
