/*
 * Edits the student, background, comment and visible details of the player's card. Loading takes a
 * clone of the stored card. Choices made in the two sub-popups go into that clone at once, while
 * the comment and the toggles live in their controls until confirming copies them over. The four
 * toggles and the select-all toggle set each other through their change events, and the guards in
 * both handlers keep this from running in circles.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What a card shows.</summary>
[Flags]
public enum FriendShowToggleFlag
{
    None = 0,
    AccountLevel = 1,
    FriendCode = 2,
    RaidRanking = 4,
    ArenaRanking = 8,
    /// <summary>
    /// The sum of the four flags, 1 + 2 + 4 + 8. A new detail needs its own bit, a larger sum here
    /// and a place in Toggles.
    /// </summary>
    All = 15,
}

/// <summary>Changes a copy of the card. The server hears of it when the player confirms, and only if something is different.</summary>
public sealed class UIPopup_IdCard_Edit : UIBase
{
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public Picture representativeThumbnail = null!, background = null!;
    [Bind] public ZorvButton editRepresentativeButton = null!, editBackground = null!;
    [Bind] public TextInput comment = null!;
    [Bind]
    public ZorvToggle selectAll = null!, accountLevelToggle = null!, friendCodeToggle = null!, raidRankingToggle = null!,
        arenaRankingToggle = null!;

    private FriendIdCardDB dbCache = new();

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>
    /// The order has to follow FriendShowToggleFlag, because GetCurrentFlag turns position i into 1
    /// &lt;&lt; i: raidRankingToggle at position 2 gives 4, RaidRanking.
    /// </summary>
    private ZorvToggle[] Toggles => [accountLevelToggle, friendCodeToggle, raidRankingToggle, arenaRankingToggle];

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnClickConfirm);
        editRepresentativeButton.onClick.Add(OnClickEditRepresentative);
        editBackground.onClick.Add(OnClickEditBg);
        selectAll.Initialize();
        selectAll.OnChanged += (_, on) => OnToggleAllChanged(on);
        foreach (var toggle in Toggles)
        {
            toggle.Initialize();
            toggle.OnChanged += (_, on) => OnToggleChanged(on);
        }
    }

    public override IEnumerator Co_Loading()
    {
        dbCache = Account.FriendInfoObject.MyIdCardClone;
        yield return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Back from the choice of a student or a place, the edits still stand.
        if (!isBack)
            OnCommentInput(dbCache.Comment ?? "");
        comment.Limit = (int)ConstData.CommonData.FriendIdCardCommentMaxLength;
        // The pictures are drawn from dbCache and so are refreshed on every opening. Toggles and
        // comment are filled only on the first, as unsaved input exists nowhere but in the
        // controls.
        SetUI();
        if (!isBack)
            SetToggles();
    }

    private void SetUI()
    {
        SetRepresentativeTexture();
        SetBgTexture();
    }

    private void SetRepresentativeTexture()
    {
        if (DataManager.Need<CharacterData>().TryGetCharacterData(dbCache.RepresentCharacterUniqueId, out var row))
            UIService.SetCharacterParcelTexture(representativeThumbnail, row.CollectionTexturePath, false);
    }

    private void SetBgTexture() => background.Load(DataManager.Get<FriendData>()?.GetBgPath(dbCache.CardBackgroundId) ?? "", "", null);

    // What is shown.

    private void SetToggles()
    {
        accountLevelToggle.Value = dbCache.ShowAccountLevel;
        friendCodeToggle.Value = dbCache.ShowFriendCode;
        raidRankingToggle.Value = dbCache.ShowRaidRanking;
        arenaRankingToggle.Value = dbCache.ShowArenaRanking;
        // Set last, when the four toggles already have their values. If it is false,
        // OnToggleAllChanged finds the set incomplete and leaves them alone.
        selectAll.Value = GetCurrentFlag() == FriendShowToggleFlag.All;
    }

    public FriendShowToggleFlag GetCurrentFlag() =>
        Toggles.Select(static (toggle, i) => toggle.Value ? (FriendShowToggleFlag)(1 << i) : 0)
        .Aggregate(FriendShowToggleFlag.None, static (all, one) => all | one);

    public void OnToggleChanged(bool value)
    {
        // With all on, switching friendCodeToggle off clears selectAll. That raises
        // OnToggleAllChanged(false), which sees 13 instead of 15 and returns, so the other three
        // stay on. Switching selectAll off by hand still finds 15 and clears all four.
        if (value && GetCurrentFlag() == FriendShowToggleFlag.All && !selectAll.Value)
            selectAll.Value = true;
        else if (!value && selectAll.Value)
            selectAll.Value = false;
    }

    /// <summary>Off while some are still on: one of them has just taken it along.</summary>
    public void OnToggleAllChanged(bool value)
    {
        if (!value && GetCurrentFlag() != FriendShowToggleFlag.All)
            return;
        foreach (var toggle in Toggles)
            if (toggle.Value != value)
                toggle.Value = value;
    }

    // Edits.

    private void OnClickEditRepresentative()
    {
        // The card stores the student's UniqueId while the popup works with the ServerId, so it is
        // translated here and back on confirm. A student who is not in the inventory gives 0.
        var current = Account.CharacterInventory.All.FirstOrDefault(student => student.UniqueId == dbCache.RepresentCharacterUniqueId);
        UIManager.Instance.OpenAsync<UIAccountStudentPopup>(popup =>
            popup.Initialize(current?.ServerId ?? 0, OnConfirmChangeRepresentative));
    }

    public void OnConfirmChangeRepresentative(long serverId)
    {
        // An id that is no longer in the inventory leaves the card as it was.
        if (Account.CharacterInventory.Find(serverId) is not CharacterObject student)
            return;
        dbCache.RepresentCharacterUniqueId = student.UniqueId;
        SetRepresentativeTexture();
    }

    private void OnClickEditBg() =>
        UIManager.Instance.OpenAsync<UIPopup_IdCardBackground>(popup => popup.SetData(dbCache.CardBackgroundId, OnConfirmChangeBg));

    public void OnConfirmChangeBg(long id)
    {
        if (!Account.FriendInfoObject.AnyIdCard(id))
            return;
        dbCache.CardBackgroundId = id;
        SetBgTexture();
    }

    public void OnCommentInput(string value) => comment.Value = value;

    // Saving.

    public void OnClickConfirm()
    {
        CheckDBAndSync();
        UIManager.Instance.Close(this);
    }

    private void CheckDBAndSync()
    {
        // Trimmed before the comparison, so spaces added around the comment do not count as a
        // change.
        dbCache.Comment = comment.Value.Trim();
        dbCache.ShowAccountLevel = accountLevelToggle.Value;
        dbCache.ShowFriendCode = friendCodeToggle.Value;
        dbCache.ShowRaidRanking = raidRankingToggle.Value;
        dbCache.ShowArenaRanking = arenaRankingToggle.Value;
        if (!Account.FriendInfoObject.IsIdCardChanged(dbCache))
            return;
        NetworkTaskManager.Send(new FriendSetIdCardNetworkTask { CardDB = dbCache });
    }

    public override void Sample()
    {
        UIIdCard.FillSample();
        // FillSample has just replaced the account's card, so the copy has to be taken after it.
        dbCache = Account.FriendInfoObject.MyIdCardClone;
    }
}
