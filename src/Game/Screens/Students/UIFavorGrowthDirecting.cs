/*
 * Plays a scene for each student whose favor rank has risen, taking server ids from a queue.
 * SetData fills the queue and has to run before OnOpened, because opening calls Next and an empty
 * queue closes the screen at once. Next finds a student, fills the labels and the portrait through
 * SetUI and starts the routine for voice and animation. The close button appears when that routine
 * is done; pressing it reports the students played so far and calls Next again. After the last
 * one, End closes the screen and runs the callback.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A student likes the player more, and says so. Several come one after another.</summary>
public sealed class UIFavorGrowthDirecting : UIBase
{
    [Bind(Optional = true)] public ClipPlayer? anim;
    [Bind] public Label FavorRank = null!, UpDateStatInfo = null!;
    [Bind(Optional = true)] public Label? StudentName;
    [Bind] public ZorvButton CloseDirecting = null!;
    [Bind] public SceneObject PortraitPos = null!, statInfoParent = null!, presentParent = null!;
    [Bind] public Picture presentIcon = null!;
    [Bind] public Widget PortraitOffsetWidget = null!;

    /// <summary>The student's expression.</summary>
    private const string Happy = "02";

    private readonly Queue<long> characterFavorChanges = [];
    /// <summary>
    /// Grows over the whole run and is emptied by SetData, so after the second student the close
    /// message names both.
    /// </summary>
    private readonly List<long> PlayedCharacters = [];
    private PortraitSpineCharacter? portrait;
    private Action? finishedCallback;
    private Routine? playing;
    /// <summary>
    /// Length of the current student's voice, or 0 when no clip was found. It is handed on in the
    /// close message.
    /// </summary>
    private float voiceLength;

    /// <summary>Portraits that were asked for earlier come too late.</summary>
    private int asked;

    protected override void OnCreate()
    {
        base.OnCreate();
        CloseDirecting.onClick.Add(OnClickCloseDirectingButton);
    }

    public void SetData(long serverId) => SetData([serverId], null);

    public void SetData(IEnumerable<long> characterFavorChanges, Action? finishedCallback)
    {
        // What is left of an earlier run is dropped first, or its students would come before the
        // new ones.
        this.characterFavorChanges.Clear();
        PlayedCharacters.Clear();
        foreach (var serverId in characterFavorChanges)
            this.characterFavorChanges.Enqueue(serverId);
        this.finishedCallback = finishedCallback;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The student speaks here; in the cafe the others are silent meanwhile.
        UIManager.Instance.GetOpened<UICafe>()?.StopMonologueTimer();
        Next();
    }

    /// <summary>A student that isn't there any more is passed over; without any it is over at once.</summary>
    private void Next()
    {
        // A routine left from the student before could otherwise show the close button too early.
        StopRoutine(playing);
        while (characterFavorChanges.TryDequeue(out var serverId))
            if (ZorvAccount.Instance.CharacterInventory.Find(serverId) is CharacterObject student)
            {
                PlayedCharacters.Add(serverId);
                SetUI(student);
                playing = StartRoutine(Co_PlayDirectingFavorRankUp(student));
                return;
            }
        End();
    }

    private void SetUI(CharacterObject student)
    {
        FavorRank.Text = student.FavorRank.ToString(CultureInfo.InvariantCulture);
        Utility.SetText(StudentName, DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, student.UniqueId));
        var favor = DataManager.Need<FavorData>();
        var hasStats = favor.HasCharacterFavorStat(student.UniqueId, student.FavorRank);
        statInfoParent.SetActive(hasStats);
        // Several stats share one line, joined by commas, each as its name, a plus sign and its
        // value.
        if (hasStats)
            UpDateStatInfo.Text = string.Join(", ", (favor.GetCharacterFavorStat(student.UniqueId, student.FavorRank) ?? [])
                .Select(static stat => $"{UIService.GetEquipmentStatTypeString(stat.Key)} +{stat.Value}"));
        ShowPresent(favor.FindLevelReward(student.UniqueId, student.FavorRank));
        ClearPortrait();
        // ClearPortrait has just raised the counter, and this request remembers the new number. If
        // asked goes from 4 to 5 here and the next student raises it to 6 before the portrait
        // arrives, 5 no longer matches and the late portrait is destroyed instead of shown.
        var mine = asked;
        UIService.LoadPortraitSpineCharacterAsync(student.UniqueId, PortraitPos, PortraitOffsetWidget, loaded =>
        {
            if (loaded == null)
                return;
            if (mine != asked || this == null)
            {
                Destroy(loaded.SceneObject);
                return;
            }
            portrait = loaded;
            UILobbyContainer.SetLayerRecursive(loaded.Transform);
            loaded.ClipToPlayOnIdle = Happy;
            loaded.PlayTalkAnimation(Happy);
        }, true, false);
    }

    /// <summary>How many there are depends on the ranks that were passed at once, so that is left to her bag.</summary>
    private void ShowPresent(FavorLevelReward? reward)
    {
        // The first parcel of type Item stands for the reward; other kinds are passed over, and
        // without an item the present is hidden.
        var present = reward?.RewardParcels.Find(static parcel => parcel.Key.Type == ParcelType.Item);
        presentParent.SetActive(present != null);
        if (present != null && DataManager.Need<ItemData>().TryGetData(present.Key.Id, out var row))
            UIService.SetItemParcelTexture(presentIcon, row.Icon);
    }

    private void ClearPortrait()
    {
        // The counter rises even when no portrait is there yet, since one may still be loading and
        // has to be turned away on arrival.
        asked++;
        if (portrait != null)
            Destroy(portrait.SceneObject);
        portrait = null;
    }

    private IEnumerator Co_PlayDirectingFavorRankUp(CharacterObject student)
    {
        // The button stays hidden until the voice has been looked up and the animation has run.
        // The voice's own length is stored but not waited for, so without an animation clip the
        // button is back as soon as the voice has started.
        CloseDirecting.SceneObject.SetActive(false);
        voiceLength = 0;
        var voice = new Answer<VoicePlayInfo?>(done =>
            AudioService.CreateCommonVoicePlayInfo(VoiceEvent.CharacterFavor, student.CharacterExcel.ModelPrefabName, done));
        yield return voice;
        if (voice.Value?.SoundClip is SoundClip words)
            voiceLength = SoundManager.Instance.PlayVoice(words);
        if (anim is { Clip: AnimationClip clip } player)
        {
            player.Play();
            yield return new WaitRealSeconds(clip.Length);
        }
        CloseDirecting.SceneObject.SetActive(true);
    }

    public void OnClickCloseDirectingButton()
    {
        // The message goes out before Next, which may add another id or close the screen. It
        // carries a copy of the list, so later additions don't change it.
        MessagingSystem.Instance.TriggerMessage(new CloseFavorDirectingMessage([.. PlayedCharacters], voiceLength));
        Next();
    }

    /// <summary>The key is the close button, and rests with it until she has spoken.</summary>
    public override void OnBack()
    {
        if (CloseDirecting.SceneObject.ActiveSelf)
            OnClickCloseDirectingButton();
    }

    private void End()
    {
        UIManager.Instance.Close(this);
        // The callback is taken out of the field before it runs, so it runs once, and a callback
        // that calls SetData on this screen doesn't have its new one wiped.
        var action = finishedCallback;
        finishedCallback = null;
        action?.Invoke();
    }

    public override void OnClosed()
    {
        // This also raises the counter, so a portrait that finishes loading after closing is
        // destroyed.
        ClearPortrait();
        base.OnClosed();
    }

    public override void Sample() => SetData(SampleAccount.Fill().CharacterInventory.All.First().ServerId);
}
