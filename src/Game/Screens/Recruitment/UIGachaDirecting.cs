/*
 * Plays the scenes between a draw and the reveal of its students. Initialize must run before the
 * screen opens: it fixes the order of the students, decides whether a high rarity is shown or
 * hidden, and lays out the cards. OnOpened then starts a routine on UIManager that walks through
 * DirectorType in numeric order, drops the scenes that DirectingFilter rejects, and steps the
 * others by hand, with a stop in the middle for the signature. When the scenes are over, EndShow
 * hands the students to UIRewardConfirm, which receives a callback that closes this screen.
 * OnClosed stops the routines and gives the game camera back.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// Between the request and the students: a letter arrives, the player signs, and cards lie face down. A draw with a student of the highest
/// rarity shows it from the start, or hides it until the paper turns golden.
/// </summary>
public sealed class UIGachaDirecting : UIBase
{
    /// <summary>
    /// None lets ChooseLook decide from the students drawn; another value forces that look whatever
    /// the draw holds.
    /// </summary>
    public enum ShowDirectingType
    {
        None = 0,
        Normal = 1,
        SSR = 2,
        FakeSSR = 3,
    }

    /// <summary>In the order in which they play.</summary>
    public enum DirectorType
    {
        /// <summary>
        /// The number is also the index into DirectorList, and SkipFilterType takes the first eight
        /// by number, so moving or inserting a value changes both what plays and what a skip passes
        /// by.
        /// </summary>
        TenFX = 0,
        OneFX = 1,
        GachaTenLumor = 2,
        GachaTenLumorSSR = 3,
        GachaOneLumor = 4,
        GachaOneLumorSSR = 5,
        SignatureIntro = 6,
        SignatureIntroSSR = 7,
        SignatureWaitkey = 8,
        SignatureWaitkeySSR = 9,
        SignatureConfirm = 10,
        SignatureConfirmSSR = 11,
        TenResult = 12,
        OneResult = 13,
        TenResultSSR = 14,
        OneResultSSR = 15,
    }

    /// <summary>
    /// The upper bound of Next is exclusive, so a roll lies between 1 and 10000; a GachaPercentage
    /// of 500 would hide the rarity in 500 of 10000 rolls.
    /// </summary>
    private const int MIN = 1, MAX = 10001;

    // What a situation leaves out.
    private static readonly HashSet<DirectorType> SkipFilterType = [.. Enumerable.Range(0, 8).Select(static value => (DirectorType)value)];
    private static readonly HashSet<DirectorType> NormalSSRFilterType = [DirectorType.GachaTenLumor, DirectorType.GachaOneLumor,
        DirectorType.SignatureIntro, DirectorType.SignatureWaitkey, DirectorType.SignatureConfirm, DirectorType.TenResult,
        DirectorType.OneResult];
    /// <summary>
    /// The hidden look keeps the plain scenes up to the signature and the golden ones from the
    /// confirmation on. A draw of ten thus plays TenFX, GachaTenLumor, SignatureIntro,
    /// SignatureWaitkey, SignatureConfirmSSR and TenResultSSR.
    /// </summary>
    private static readonly HashSet<DirectorType> FakeSSRFilterType = [DirectorType.GachaTenLumorSSR, DirectorType.GachaOneLumorSSR,
        DirectorType.SignatureIntroSSR, DirectorType.SignatureWaitkeySSR, DirectorType.SignatureConfirm, DirectorType.TenResult,
        DirectorType.OneResult];
    private static readonly HashSet<DirectorType> NormalFilterType = [DirectorType.GachaTenLumorSSR, DirectorType.GachaOneLumorSSR,
        DirectorType.SignatureIntroSSR, DirectorType.SignatureWaitkeySSR, DirectorType.SignatureConfirmSSR, DirectorType.TenResultSSR,
        DirectorType.OneResultSSR];
    /// <summary>
    /// Left out when a single student is drawn; the set below is left out for other counts.
    /// </summary>
    private static readonly HashSet<DirectorType> TenGachaFilterType = [DirectorType.TenFX, DirectorType.GachaTenLumor,
        DirectorType.GachaTenLumorSSR, DirectorType.TenResult, DirectorType.TenResultSSR];
    private static readonly HashSet<DirectorType> OneGachaFilterType = [DirectorType.OneFX, DirectorType.GachaOneLumor,
        DirectorType.GachaOneLumorSSR, DirectorType.OneResult, DirectorType.OneResultSSR];

    /// <summary>What is heard of a scene, and when in it.</summary>
    private static readonly Dictionary<DirectorType, (string Sound, float At)> heard = new()
    {
        [DirectorType.TenFX] = ("GACHA_LETTER", 0.3f),
        [DirectorType.OneFX] = ("GACHA_LETTER", 0.3f),
        [DirectorType.GachaTenLumorSSR] = ("GACHA_BELL", 0.4f),
        [DirectorType.GachaOneLumorSSR] = ("GACHA_BELL", 0.4f),
        [DirectorType.SignatureIntro] = ("GACHA_PAPER", 0.1f),
        [DirectorType.SignatureIntroSSR] = ("GACHA_PAPER", 0.1f),
        [DirectorType.SignatureConfirm] = ("GACHA_STAMP", 0.4f),
        [DirectorType.SignatureConfirmSSR] = ("GACHA_STAMP", 0.4f),
        [DirectorType.TenResult] = ("GACHA_CARDS", 0.1f),
        [DirectorType.OneResult] = ("GACHA_CARDS", 0.1f),
        [DirectorType.TenResultSSR] = ("GACHA_BELL", 0.1f),
        [DirectorType.OneResultSSR] = ("GACHA_BELL", 0.1f),
    };

    public ShowDirectingType DirectingType;

    [Bind(Optional = true)] public TimelineDirector?[] DirectorList = [];
    [Bind(Optional = true)] public Widget? NormalPaperCollider, SSRPaperCollider, nextTimelinePaperNormal, nextTimelinePaperSSR;
    [Bind(Optional = true)] public GachaSignature? GachaSignature;
    [Bind] public ZorvButton SkipButton = null!;
    [Bind(Optional = true)] public SceneObject? TenCardResult, TenSSRCardResult, OneCardResult, OneSSRCardResult;

    private readonly List<SceneObject> onCardList = [];
    private List<long> characterIds = [], newCharacter = [];
    /// <summary>
    /// isSSR and isFakeSSR exclude each other, and hasSSR is true with either. skipDirecting cuts
    /// scenes short and is cleared again at the signature, while isSkipped remembers the press
    /// until the show ends.
    /// </summary>
    private bool isSSR, isFakeSSR, hasSSR, signatureFinish, skipDirecting, isSkipped;
    private SceneObject? mGameCamera;
    /// <summary>
    /// chain waits for scenes and then ends the show; both are kept so that OnClosed can stop them.
    /// </summary>
    private Routine? chain, scenes;

    /// <summary>In the order of the reveal.</summary>
    public IReadOnlyList<long> CharacterIds => characterIds;


    protected override void OnCreate()
    {
        base.OnCreate();
        SkipButton.onClick.Add(OnClickSkip);
        if (GachaSignature == null)
            return;
        GachaSignature.OnFinish = () => signatureFinish = true;
        GachaSignature.nextTimelinePaperNormal = nextTimelinePaperNormal;
        GachaSignature.nextTimelinePaperSSR = nextTimelinePaperSSR;
    }

    /// <summary>Where the letter is missing, the students come without it.</summary>
    public static void Show(List<long>? newCharacters, Dictionary<long, int>? duplicates, long lastCharId) =>
        UIManager.Instance.OpenAsync<UIGachaDirecting>(
            screen => screen.Initialize(newCharacters, duplicates, lastCharId),
            refused: () => UIRewardConfirm.ShowDrawn(OrderOf(newCharacters, duplicates, lastCharId), newCharacters ?? []));

    // Before it opens.

    public void Initialize(List<long>? newCharacters, Dictionary<long, int>? SecretStoneCharacterIdAndCounts, long lastCharId)
    {
        // Cards of an earlier draw were switched on in the shared layouts and would show through
        // among the new ones.
        ClearCards();
        if (UIManager.Instance.GameCamera != null)
        {
            mGameCamera = UIManager.Instance.GameCamera.SceneObject;
            mGameCamera.SetActive(false);
        }
        // CoSign hides the button, so a second show has to bring it back.
        SkipButton.SceneObject.SetActive(true);
        isSSR = false;
        isFakeSSR = false;
        hasSSR = false;
        newCharacter = [.. newCharacters ?? []];
        characterIds = OrderOf(newCharacters, SecretStoneCharacterIdAndCounts, lastCharId);
        if (DirectingType == ShowDirectingType.None)
            ChooseLook();
        else
            SetShowGachaDirecting();
        // Needs the order of the students and hasSSR, which chooses the layout, so it comes after
        // both are settled.
        ShowCards();
        if (GachaSignature == null)
            return;
        // The two differ for a hidden rarity: the paper that is signed is the normal one because
        // isSSR is false, yet the timeline that follows is the golden one because hasSSR is true.
        GachaSignature.IsNextTimelineSSR = hasSSR;
        GachaSignature.PaperCollider = isSSR ? SSRPaperCollider : NormalPaperCollider;
    }

    private static List<long> OrderOf(List<long>? newCharacters, Dictionary<long, int>? duplicates, long lastCharId)
    {
        // A duplicate is repeated as often as it was drawn: new [1, 2] with duplicates {3: 2}
        // gives four entries. A negative count adds nothing.
        List<long> all = [.. newCharacters ?? []];
        foreach (var (id, count) in duplicates ?? [])
            all.AddRange(Enumerable.Repeat(id, Math.Max(0, count)));
        Shuffle(all);
        FixedPickGacha(all, lastCharId);
        return all;
    }

    private static void Shuffle(List<long> list)
    {
        for (var n = list.Count; n > 1;)
        {
            // Next sees n before it is lowered, so with five entries k is 0 to 4 and the swap is
            // with index 4, the end of the part not yet shuffled. Each round shortens that part by
            // one.
            var k = Utility.Ran.Next(n--);
            (list[k], list[n]) = (list[n], list[k]);
        }
    }

    /// <summary>The student that the server drew last comes last.</summary>
    private static void FixedPickGacha(List<long> list, long lastCharId)
    {
        // Runs after the shuffle, which would undo it. With 7 as the last student, [7, 3, 5]
        // becomes [5, 3, 7]; at the end the entry is swapped with itself. An id that is not in the
        // list changes nothing.
        for (var i = 0; i < list.Count; i++)
            if (list[i] == lastCharId)
                (list[i], list[^1]) = (list[^1], list[i]);
    }

    private void ChooseLook()
    {
        // Without a student of that rarity the method leaves both look flags false, as Initialize
        // has set them.
        hasSSR = characterIds.Exists(static id => RarityOf(id) == Rarity.SSR);
        if (!hasSSR)
            return;
        // A ticket that promises three stars is no surprise.
        var shop = DataManager.Need<ShopData>();
        var isKnown = UIManager.Instance.Get<UIGacha>() is { SelectedGachaTab: { IsEmpty: false } banner }
            && (shop.CanPurchaseByGachaTicketType(banner, GachaTicketType.ThreeStar) || shop.CanPurchaseByPackageThreeStarType(banner));
        // A known outcome short-circuits the roll and is shown openly.
        isFakeSSR = !isKnown && Utility.Ran.Next(MIN, MAX) <= ConstData.CommonData.GachaPercentage;
        isSSR = !isFakeSSR;
    }

    private void SetShowGachaDirecting()
    {
        isSSR = DirectingType == ShowDirectingType.SSR;
        isFakeSSR = DirectingType == ShowDirectingType.FakeSSR;
        hasSSR = DirectingType != ShowDirectingType.Normal;
    }

    /// <summary>
    /// An id without character data counts as R: it gets the plain card and does not turn the show
    /// golden.
    /// </summary>
    private static Rarity RarityOf(long id) =>
        DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row) ? row.Rarity : Rarity.R;

    private void ShowCards()
    {
        var isTen = characterIds.Count == 10;
        // Only a count of exactly ten uses the layouts for ten.
        var root = isTen ? hasSSR ? TenSSRCardResult : TenCardResult : hasSSR ? OneSSRCardResult : OneCardResult;
        if (root == null)
            return;
        // A draw of another size shows as many as there are places.
        for (var i = 0; i < Math.Min(characterIds.Count, root.Transform.ChildCount); i++)
            if (root.Transform.GetChild(i)
                .Find(RarityOf(characterIds[i]) switch
                {
                    Rarity.R or Rarity.N => "R",
                    var rarity => $"{rarity}"
                })?.SceneObject is SceneObject card)
                onCardList.Add(card);
        foreach (var card in onCardList)
            card.SetActive(true);
    }

    private void ClearCards()
    {
        // The list holds just what ShowCards switched on, so the layouts themselves stay as they
        // are.
        foreach (var card in onCardList)
            if (card != null)
                card.SetActive(false);
        onCardList.Clear();
    }

    // The show.

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The flags are cleared before the routine starts, because it reads them from its first
        // scene on.
        signatureFinish = false;
        skipDirecting = false;
        isSkipped = false;
        chain = UIManager.Instance.StartRoutine(CoShowToTheEnd());
        PreLoadSpine();
    }

    private void PreLoadSpine()
    {
        // A student drawn twice is requested once. The diorama model is preferred, and the usual
        // one stands in where that name is null or empty.
        foreach (var id in characterIds.Distinct())
            if (DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row))
                ResourceService.LoadAsync<PortraitSpineCharacter>(row.SpineResourceNameDiorama is { Length: > 0 } diorama ? diorama
                    : row.SpineResourceName, null);
    }

    /// <summary>
    /// True means that the scene is left out. It is asked again before each scene, so a skip
    /// pressed in the middle of the show drops the remaining scenes up to SignatureIntroSSR.
    /// </summary>
    private bool DirectingFilter(DirectorType type, int gachaCount) =>
        skipDirecting && SkipFilterType.Contains(type)
        || (isSSR ? NormalSSRFilterType : isFakeSSR ? FakeSSRFilterType : NormalFilterType).Contains(type)
        || (gachaCount == 1 ? TenGachaFilterType : OneGachaFilterType).Contains(type);

    /// <summary>The draw is paid for: whatever goes wrong in the show, the students come.</summary>
    private IEnumerator CoShowToTheEnd()
    {
        // The scenes run as a routine of their own, and this one only waits for it before it calls
        // EndShow.
        yield return scenes = UIManager.Instance.StartRoutine(co_AnimationProcess());
        EndShow();
    }

    private IEnumerator co_AnimationProcess()
    {
        foreach (var type in Enum.GetValues<DirectorType>())
        {
            if (DirectingFilter(type, characterIds.Count))
                continue;
            if (type is DirectorType.SignatureWaitkey or DirectorType.SignatureWaitkeySSR)
                yield return CoSign(type);
            else
                yield return co_OpenAnimation(type);
        }
    }

    private IEnumerator CoSign(DirectorType type)
    {
        SkipButton.SceneObject.SetActive(false);
        // Otherwise the signing scene, and the confirmation and cards after it, would end before
        // their first frame.
        skipDirecting = false;
        if (GachaSignature == null)
            yield break;
        GachaSignature.SceneObject.SetActive(true);
        // One press is enough: the last signature writes itself, and no words ask for it.
        DirectorList.ElementAtOrDefault((int)type)?.Transform.Find("guide")?.SceneObject.SetActive(!isSkipped);
        if (isSkipped)
            GachaSignature.OnClickSkip();
        else
            UIManager.Instance.OpenAsync<UISkip>(skip => skip.Initialize(GachaSignature.OnClickSkip), refused: GachaSignature.OnClickSkip);
        // The scene starts over until OnFinish has set signatureFinish, and it plays at least once
        // even if the signature is finished already.
        do
            yield return co_OpenAnimation(type);
        while (!signatureFinish);
        CloseSkip();
    }

    private static void CloseSkip()
    {
        if (UIManager.IsAlive && UIManager.Instance.IsOpened<UISkip>())
            UIManager.Instance.Close(UIManager.Instance.Get<UISkip>()!);
    }

    private IEnumerator co_OpenAnimation(DirectorType type)
    {
        if (DirectorList.ElementAtOrDefault((int)type) is not TimelineDirector director || director == null)
        {
            Log.Warning($"The recruitment has no scene '{type}'.");
            // The frame of waiting matters to CoSign, which calls this in a loop: without it, a
            // missing scene would spin there without letting the signature finish.
            yield return null;
            yield break;
        }
        director.SceneObject.SetActive(true);
        // The loop below sets the time itself from unscaled time, so the game's time scale does
        // not slow the show and skipDirecting can end it at the next frame.
        director.Clock = DirectorClock.Manual;
        // A scene without an entry counts as heard from the start, so the default sound is not
        // touched. The others play theirs once, at the first frame at or past its time; a skip
        // before that leaves it silent.
        var isHeard = !heard.TryGetValue(type, out var sound);
        for (var elapsed = 0f; elapsed <= director.Duration && !skipDirecting && director != null; elapsed += Time.UnscaledDelta)
        {
            // Once the player draws, the overlay that offers to skip the signature is closed.
            if (GachaSignature is GachaSignature signature && signature != null && signature.IsDrawNewSignature())
                CloseSkip();
            if (!isHeard && elapsed >= sound.At)
            {
                isHeard = true;
                SoundManager.Instance.PlayUISound(sound.Sound);
            }
            director.Time = elapsed;
            director.Evaluate();
            yield return null;
        }
        if (director == null)
            yield break;
        director.Stop(keepsPicture: true);
        director.SceneObject.SetActive(false);
    }

    private void EndShow()
    {
        chain = null;
        CloseSkip();
        OpenNextdirecting();
        UIManager.CanInputLayer[InputLayer.Temp1] = true;
    }

    private void OpenNextdirecting()
    {
        // After a repeated draw the result of the one before is still open, and it is closed
        // before the new students come.
        if (UIManager.Instance.Get<UIGachaResult>() is UIGachaResult last && UIManager.Instance.IsOpened<UIGachaResult>())
            UIManager.Instance.Close(last);
        // Until the student stands there, nothing may be seen of the screen below.
        UIRewardConfirm.ShowDrawn([.. characterIds], [.. newCharacter], () => UIManager.Instance.Close(this), isSkipped);
    }

    /// <summary>Also passes by the students, where their own show can be skipped.</summary>
    public void OnClickSkip()
    {
        // Ends the running scene at its next frame and filters the later ones. CoSign clears this
        // flag but reads isSkipped, and then has the signature completed without input.
        skipDirecting = true;
        isSkipped = true;
    }

    /// <summary>Neither can be left, nor is a signature skipped by accident.</summary>
    public override void OnAndroidBackButton()
    {
        CloseSkip();
        UIManager.Instance.CanNotUseBackButtonToast();
    }

    /// <summary>Also in the middle, by a logout.</summary>
    public override void OnClosed()
    {
        // The routines belong to UIManager and not to this screen, so they have to be stopped
        // here; left running, they would still reach EndShow and open the next screen.
        UIManager.Instance.StopRoutine(chain);
        UIManager.Instance.StopRoutine(scenes);
        chain = null;
        scenes = null;
        skipDirecting = false;
        if (mGameCamera != null)
            mGameCamera.SetActive(true);
        ClearCards();
        base.OnClosed();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        // Six new students and 3 + 1 duplicates make ten, which brings up the layout for ten.
        Initialize([10001, 10002, 10003, 10004, 10006, 10007], new() { [10009] = 3, [10010] = 1 }, 10001);
    }
}
