/*
 * Shows the account's names, comment, level, rankings and chosen character, and opens the popups
 * that change them. OnOpened fills the page through RefreshAll; after that the network answers
 * hooked up in OnCreate bring it up to date. Each refresh reads ZorvAccount again, so an edit
 * shows only once the account data holds it. The sound button has a path of its own: RefreshNames
 * finds out whether the voice can be offered, and a press either plays it or opens the download
 * popup.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The player's own page: what others see of her, and the ways to change it.</summary>
public sealed class UIAccountInfo : UIBase
{
    private const int CallnameVoice = 1;

    [Bind]
    public ZorvButton commentButton = null!, nicknameButton = null!, callnameButton = null!, callnameSoundButton = null!,
        uuidButton = null!, characterPopupButton = null!, idCardButton = null!;
    [Bind] public SceneObject callnameSoundDisableButton = null!, levelExpMax = null!;
    [Bind]
    public Label commentLabel = null!, nicknameLabel = null!, callnameLabel = null!, callnameEmptyLabel = null!, level = null!,
    uuid = null!, characterCollection = null!, characterNameLabel = null!,
        arenaSeasonRanking = null!, arenaRanking = null!;

    [Bind] public Picture arenaRankIcon = null!;
    [Bind] public SpineChatDialogContainer spineParent = null!;

    private static AccountInfo Account => ZorvAccount.Instance.AccountInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        nicknameButton.onClick.Add(static () => Edit(UIPopup_Input.InputType.Nickname));
        callnameButton.onClick.Add(static () => Edit(UIPopup_Input.InputType.Callname));
        commentButton.onClick.Add(static () => Edit(UIPopup_Input.InputType.Comment));
        callnameSoundButton.onClick.Add(OnClickCallNameSoundButton);
        uuidButton.onClick.Add(static () => Machine.CopyText?.Invoke(Text(Account.AccountServerId)));
        characterPopupButton.onClick.Add(OnOpenCharacterPopup);
        idCardButton.onClick.Add(OnClickIdCard);
        // A new name touches only the name labels and the sound button. The third answer covers
        // both the comment and the character, so there the whole page is read again.
        this.Hear<AccountNicknameResponseMessage>(_ => RefreshNames());
        this.Hear<AccountCallnameResponseMessage>(_ => RefreshNames());
        this.Hear<AccountSetRepresentCharacterIdAndCommentResponseMessage>(_ => RefreshAll());
    }

    private static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);

    /// <summary>A rank not reached yet.</summary>
    private static string Rank(long rank) => rank < 1 ? "-" : Text(rank);

    private static void Edit(UIPopup_Input.InputType type) => UIManager.Instance.OpenAsync<UIPopup_Input>(popup => popup.Show(type));

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        RefreshAll();
    }

    public void RefreshAll()
    {
        RefreshFavorite();
        RefreshNames();
        commentLabel.Text = string.IsNullOrWhiteSpace(Account.Comment) ? ScreenLooks.Localize("UI_AccountInfo_Message_Default")
            : Account.Comment;
        // At the top level there is no progress to tell, so level 12 would read "12"; below the
        // top it reads "12 (...)" with the experience text in the brackets.
        var isMost = Account.IsMaxLevelExp();
        levelExpMax.SetActive(isMost);
        level.Text = isMost ? Text(Account.Level) : $"{Text(Account.Level)} ({Account.GetCurrentExpString()})";
        uuid.Text = Text(Account.AccountServerId);
        characterCollection.Text = Text(ZorvAccount.Instance.CharacterInventory.Count);
        var arena = ZorvAccount.Instance.ArenaObject;
        ArenaTexts.ShowRankIcon(arenaRankIcon, arena.Rank);
        // Rank turns anything below 1 into a dash: 0 gives "-", while 250 gives "250".
        arenaSeasonRanking.Text = Rank(arena.SeasonRecord);
        arenaRanking.Text = Rank(arena.Rank);
    }

    private void RefreshFavorite()
    {
        var id = Account.RepresentCharacterUniqueId;
        characterNameLabel.Text = DataManager.Get<LocalizeEtcData>()?.GetName(ParcelType.Character, id) ?? "";
        // A character already on the page is left alone, so a refresh after a new comment doesn't
        // build it again. The id isn't proof enough, as it can be set while there is no spine.
        if (spineParent.CharacterId == id && spineParent.SpineCharacter != null)
            return;
        // The old figure is cleared before the new id is set, and the id is set before InitSpine,
        // which isn't handed it.
        spineParent.ClearSpineCharacter();
        spineParent.CharacterId = id;
        spineParent.InitSpine(null);
    }

    private void RefreshNames()
    {
        nicknameLabel.Text = Account.Nickname;
        callnameLabel.Text = Account.Callname;
        callnameLabel.SceneObject.SetActive(Account.Callname != "");
        callnameEmptyLabel.SceneObject.SetActive(Account.Callname == "");
        // What is on the device settles the button at once. Only if the voice isn't there is the
        // server asked, and its later answer settles the button again. A hash is enough to turn it
        // on before anything is downloaded, because the click handler checks for the clip itself.
        var isHere = TTSService.CheckDownloaded(CallnameVoice);
        ShowSound(isHere);
        // Not every server has voices that say her name.
        if (!isHere && TTSService.URI != "")
            TTSService.DownloadHash(hash =>
            {
                // The answer comes later, when the page may be gone, and its buttons must not be
                // touched then.
                if (this != null)
                    ShowSound(hash != "");
            });
    }

    private void ShowSound(bool canPlay)
    {
        callnameSoundButton.SceneObject.SetActive(canPlay);
        callnameSoundDisableButton.SetActive(!canPlay);
    }

    private void OnClickCallNameSoundButton()
    {
        // The voice must be on the device and must not need a new download for the service's CRC.
        // If either check fails, the player is asked about the download instead.
        if (TTSService.CheckDownloaded(CallnameVoice) && !TTSService.NeedDownload(Text(TTSService.CRC)))
            StartRoutine(CoPlayCallName());
        else
            UIManager.Instance.OpenAsync<UIPopup_CallNameDownConfirm>();
    }

    private System.Collections.IEnumerator CoPlayCallName()
    {
        // The button stays off while the clip loads and plays, so a second press can't start a
        // second voice. PlayVoice gives the seconds to wait; a null clip skips the wait, and the
        // button comes back at once.
        ShowSound(false);
        var load = new Answer<SoundClip?>(static done => TTSService.LoadTTSClip(CallnameVoice, done));
        yield return load;
        if (load.Value != null)
            yield return new WaitSeconds(SoundManager.Instance.PlayVoice(load.Value));
        ShowSound(true);
    }

    /// <summary>Which cards the player owns comes with the friends.</summary>
    private static void OnClickIdCard()
    {
        // The card screen is opened from the callback of the request, as opening it right beside
        // the request would put it up before the list is in.
        if (ZorvAccount.Instance.FriendInfoObject.NeedToSyncList)
            NetworkTaskManager.Send(new FriendListNetworkTask(), static _ => Open());
        else
            Open();

        static void Open() => UIManager.Instance.OpenAsync<UIIdCard>();
    }

    /// <summary>
    /// The picked character is handed on with the present comment, because the two are set
    /// together. UIPopup_Input_Comment does the reverse and sends the present character with a new
    /// comment.
    /// </summary>
    private static void OnOpenCharacterPopup() => UIManager.Instance.OpenAsync<UIAccountStudentPopup>(static popup =>
        popup.Initialize(Account.RepresentCharacterServerId, static id => Account.CheckCommentRepresentativeToSync(Account.Comment, id)));

    public override void Sample()
    {
        var account = SampleAccount.Fill().AccountInfo;
        account.Nickname = "Mina";
        account.AccountServerId = 12345678;
        account.RepresentCharacterServerId = (int)SampleAccount.FirstStudent;
    }
}
