/*
 * Shows one student at full size and lets the player leaf through a list of them. Open preloads
 * her resources and hands the data to Initialize; OnOpened then settles which student is meant and
 * calls SetData. SetData sets the frame and selects a tab, and two tab handlers fill the pages,
 * one for owned students and one for the others. Leafing, the max stat toggle and a finished
 * exchange change detailInfo and go through SetData again. curTab holds the page across these
 * calls.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>One student, large: her profile, and every way in which she grows.</summary>
public sealed class UICharacterDetail : UIBase
{
    /// <summary>
    /// Keys of hasCharacterTab. Key 1 is also PROFILE in the other controller, so a stored page
    /// means something only together with the state.
    /// </summary>
    public const int BASIC_INFO = 0, LEVEL_UP = 1, TRANSCENDENCE = 2;

    /// <summary>The second page of a student that isn't owned.</summary>
    public const int PROFILE = 1;

    private const float SecondsAlone = 0.5f;

    [Bind] public UICharacterInfo characterInfo = null!, noneCharacterInfo = null!;
    [Bind] public IntTabController hasCharacterTab = null!, hasNotCharacterTab = null!;
    [Bind(Optional = true)] public UICharacterEquipmentSlots? equipmentSlots;
    [Bind] public UICharacterBasicInfo characterBasicInfo = null!, nonecharacterBasicInfo = null!;
    [Bind] public UICharacterGrowth_LevelUpEstimation LevelUInfo = null!;
    [Bind] public UICharacterGrowth_TranscendenceEstimation TranscendenceInfo = null!;
    [Bind] public UICharacterProfile characterProfile = null!;
    [Bind] public Picture backgroundTexture = null!;
    [Bind(Optional = true)] public ZorvButton? rightButton, leftButton, ZoomButton, ProfileButton, CharacterCVButton;
    [Bind(Optional = true)] public ZorvToggle? statToggle;
    [Bind(Optional = true)]
    public SceneObject? basicInfoRedDot, levelUpButtonRedDot, transcendenceButtonRedDot, skillButtonRedDot,
        equipButtonRedDot, weaponButtonRedDot;
    [Bind] public SceneObject[] characterGrowthDisplay = [], characterGainDisplay = [];
    [Bind(Optional = true)] public Widget? NoSwipeZone;
    [Bind(Optional = true)] public CharacterOpenConditionController? openCondition;

    private CharacterDetailData? detailInfo;
    /// <summary>
    /// Written by the tab handlers and read by SetData, for whichever of the two controllers is in
    /// use.
    /// </summary>
    private int curTab;
    private Routine? neighbours;
    /// <summary>
    /// Where the last single touch began. Swipe tests it along with the present position.
    /// </summary>
    private Vector3 startSwipePos;

    private static ZorvAccount Account => ZorvAccount.Instance;

    public CharacterDetailData? DetailInfo => detailInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        On(rightButton, OnClickRightArrow);
        On(leftButton, OnClickLeftArrow);
        // detailInfo is read when the opened screen is set up, so after leafing these buttons lead
        // to the student shown now.
        On(ZoomButton, () => UIManager.Instance.OpenAsync<UICharacterVisualMode>(screen => screen.SetData(detailInfo!.CharObj)));
        On(ProfileButton, () => UIManager.Instance.OpenAsync<UIPopupCharacterProfile>(popup =>
            popup.Initialized(detailInfo!.ShowCharacterId)));
        On(CharacterCVButton, () => UIManager.Instance.OpenAsync<UIPopup_CVCollection>(popup => popup.Initialize(detailInfo!.CharObj!)));
        hasCharacterTab.OnChanged += OnHasCharacterTabChanged;
        hasNotCharacterTab.OnChanged += OnHasNotCharacterTabChanged;
        if (statToggle != null)
            statToggle.OnChanged += OnMaxStatToggleChanged;
        // The recipe request that UICharacterBasicInfo sends is answered through this message.
        this.Hear<RecipeCraftResponseMessage>(HandleGainCharacter);

        static void On(ZorvButton? button, Action action)
        {
            if (button != null)
                button.onClick.Add(action);
        }
    }

    /// <summary>
    /// Has to run before OnOpened, which shows nothing without data. New data starts on the first
    /// page.
    /// </summary>
    public void Initialize(CharacterDetailData detailInfo) => (this.detailInfo, curTab) = (detailInfo, BASIC_INFO);

    /// <summary>Loads what she needs, and then shows her. Callers give the list through which one may leaf.</summary>
    public static void Open(long characterId, List<long> showIds, List<long>? listAll, bool isDefaultInfo = false) =>
        UIService.PreLoadResourceUseCharacterDetailUI(characterId, () =>
            UIManager.Instance.OpenAsync<UICharacterDetail>(screen =>
                screen.Initialize(new CharacterDetailData(showIds, characterId, listAll, isDefaultInfo))));

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        if (detailInfo is not CharacterDetailData info)
            return;
        // May change ShowCharacterId, so it has to come before SetData.
        if (info.State == CharacterDetailDisplayState.HasCharacter)
            FollowStack(info, isBack);
        SetData();
        // The toggle's handler ignores a value that the data already holds, so this causes no
        // second drawing without need.
        if (statToggle != null && info.State != CharacterDetailDisplayState.HasCharacter)
            statToggle.Value = true;
    }

    /// <summary>The way back leads to the student that was shown last.</summary>
    private static void FollowStack(CharacterDetailData info, bool isBack)
    {
        // On the way in, her server id is noted on the top element, or 0 if she has no record;
        // stack[^2] is the element just below the top. On the way back the noted id is looked up
        // in the inventory and turned into a unique id. If nobody is found, the student in info
        // stays.
        var stack = UIManager.Instance.UIStack;
        if (!isBack)
            UIManager.Instance.SetServerIdOnTopElement(info.CharObj?.ServerId ?? 0, stack.Count >= 2 && stack[^2] is UILobby);
        else if (UIManager.Instance.UIFromStack.Count > 0
            && Account.CharacterInventory.Find(UIManager.Instance.GetTopOfUIFromStack().serverId) is CharacterObject last)
            info.ShowCharacterId = last.UniqueId;
    }

    private bool IsOwnedView => detailInfo?.State == CharacterDetailDisplayState.HasCharacter;

    /// <summary>Everything anew. Whatever has grown asks for it.</summary>
    public void SetData()
    {
        if (detailInfo is not CharacterDetailData info)
            return;
        // A list of one leaves nowhere to go. Swipe looks at these buttons too, so hiding them
        // also stops swiping.
        Utility.SetActive(rightButton, info.ShowIds.Count > 1);
        Utility.SetActive(leftButton, info.ShowIds.Count > 1);
        foreach (var node in characterGrowthDisplay)
            node.SetActive(IsOwnedView);
        foreach (var node in characterGainDisplay)
            node.SetActive(!IsOwnedView);
        (IsOwnedView ? hasCharacterTab : hasNotCharacterTab).SetTab(curTab);
        // A student without a table row gets an empty path.
        UIService.SetCharacterDetailBackgroundTexture(backgroundTexture,
            info.CharacterExcel.IsEmpty ? "" : info.CharacterExcel.CollectionBGTexturePath);
        // Leafing on within half a second cancels the waiting load: of three students passed 0.2
        // seconds apart, the last alone gets her neighbours loaded.
        StopRoutine(neighbours);
        neighbours = StartRoutine(CoLoadNeighbours(info));
        SetDots();
    }

    /// <summary>Once she herself stands there: their pictures would come before hers.</summary>
    private static IEnumerator CoLoadNeighbours(CharacterDetailData info)
    {
        yield return new WaitRealSeconds(SecondsAlone);
        info.PreLoadResource();
    }

    /// <summary>The student's own side alone, while a presentation still covers the other.</summary>
    public void ShowCharacter()
    {
        if (detailInfo?.CharObj is CharacterObject character)
            characterInfo.SetData(character);
    }

    private void OnHasCharacterTabChanged(bool activated, int key)
    {
        // A tab that is switched off is passed over, as is a student without an owned record.
        if (!activated || detailInfo?.CharObj is not CharacterObject character)
            return;
        // The stats and the equipment slots are filled whichever page was chosen.
        characterInfo.SetData(character);
        if (equipmentSlots != null)
            equipmentSlots.SetData(character);
        characterBasicInfo.PlayCanMountedTween(character);
        // The touch that chose the page is no swipe.
        UIManager.Instance.SwipeOff = true;
        // Remembered so that the next SetData, after leafing for example, comes back to this page.
        curTab = key;
        characterBasicInfo.SceneObject.SetActive(key == BASIC_INFO);
        LevelUInfo.SceneObject.SetActive(key == LEVEL_UP);
        TranscendenceInfo.SceneObject.SetActive(key == TRANSCENDENCE);
        if (key == BASIC_INFO)
        {
            if (character.IsMaxGrade && TaskManager.IsAlive && TaskManager.Instance.GetTask<TutorialTask>() is TutorialTask tutorials)
                tutorials.CallCheckTutorial(nameof(UICharacterDetail));
            // Ends in Reopen, so a growth popup that was left for a detour comes back here. The
            // return below keeps its recorded name.
            characterBasicInfo.SetData(detailInfo);
            if (openCondition != null)
                openCondition.CheckForCharacter(character);
            return;
        }
        // A key that is neither of the first two ends on the transcendence page.
        if (key == LEVEL_UP)
            LevelUInfo.SetData(character);
        else
            TranscendenceInfo.SetData(character);
        // The player has moved on from the first page, so the popup recorded there must not open
        // on a later visit.
        characterBasicInfo.RecordOpenPopupName = "";
    }

    private void OnHasNotCharacterTabChanged(bool activated, int key)
    {
        if (!activated || detailInfo is not CharacterDetailData info)
            return;
        // Takes the max stat flag from the data, so the toggle changes the numbers by setting that
        // flag and calling SetData.
        noneCharacterInfo.SetNoneCharacterData(info.ShowCharacterId, info.IsShowMaxStat());
        nonecharacterBasicInfo.SetData(info);
        curTab = key;
        nonecharacterBasicInfo.SceneObject.SetActive(key == BASIC_INFO);
        characterProfile.SceneObject.SetActive(key == PROFILE);
        if (key == PROFILE)
            characterProfile.SetDataProfile(info.ShowCharacterId, false);
    }

    private void OnMaxStatToggleChanged(ZorvToggle toggle, bool on)
    {
        // The last test ends the round: once the data holds the value, setting the toggle to it
        // again draws nothing. An owned student shows her real stats, so the toggle is ignored for
        // her.
        if (detailInfo is not { ShowCharacterId: not 0 } info || IsOwnedView || info.isShowMaxStatInfo == on)
            return;
        info.isShowMaxStatInfo = on;
        SetData();
    }

    private void SetDots()
    {
        // For a student who isn't owned the dots are left as they are.
        if (!IsOwnedView || detailInfo?.CharObj is not CharacterObject character)
            return;
        var means = new GrowthMeans();
        var weapon = Account.WeaponListInfo.Find(character.ServerId);
        Utility.SetActive(levelUpButtonRedDot, RedDotService.CanCharacterLevelUp(character, means));
        Utility.SetActive(transcendenceButtonRedDot, RedDotService.CanCharacterTranscendence(character, means));
        var canSkill = RedDotService.CanSkillLevelUp(character, means);
        Utility.SetActive(skillButtonRedDot, canSkill);
        var canEquipment = character.EquipmentServerIds.Exists(id =>
            RedDotService.IsEquipmentRedDotOn(Account.EquipmentInventory.Find(id), means));
        Utility.SetActive(equipButtonRedDot, canEquipment);
        // The && binds tighter than the ||: weapon experience is needed for levelling alone, so a
        // weapon that can transcend lights the dot without it.
        var canWeapon = means.HasWeaponExp && RedDotService.CanWeaponLevelup(weapon) || RedDotService.CanWeaponTranscendence(weapon, means);
        Utility.SetActive(weaponButtonRedDot, canWeapon);
        // Gathers what can be done from the first page; levelling and transcendence have dots of
        // their own. isCanBoundEquipment belongs to the slots that the tab handler fills, so
        // SetDots must stay behind SetTab in SetData.
        Utility.SetActive(basicInfoRedDot,
            equipmentSlots?.isCanBoundEquipment() == true || canEquipment || canSkill || canWeapon
                || RedDotService.CanWeaponMount(character));
    }

    /// <summary>
    /// An index without a bound effect is ignored in PlayEquipmentBoundEffect.
    /// </summary>
    public void ApplyEquipMountMotion(int slotIndex) => characterBasicInfo.PlayEquipmentBoundEffect(slotIndex);

    // Leafing.

    public void OnClickLeftArrow() => SwitchDisplay(false);

    public void OnClickRightArrow() => SwitchDisplay(true);

    public void SwitchDisplay(bool isNext)
    {
        // Missing data and an empty list both end here, so the helper below gets at least one id.
        if (detailInfo is not { ShowIds.Count: > 0 } info)
            return;
        info.ShowCharacterId = UIService.GetPrevOrNextElementFromList(info.ShowIds, info.ShowCharacterId, isNext);
        // Notes the student who was leafed to, so that FollowStack finds her on the way back and
        // not the one who was opened first.
        if (info.CharObj is CharacterObject character && IsOwnedView)
            UIManager.Instance.SetServerIdOnTopElement(character.ServerId, false);
        // curTab isn't touched, so leafing on the level-up page stays on that page.
        SetData();
    }

    protected override void Update()
    {
        // Matches exactly one touch, in the phase where it begins, so a second finger put down
        // later doesn't move the start.
        if (Input.Touches is [{ Phase: TouchPhase.Began } touch])
            startSwipePos = new Vector3(touch.Position, 0);
    }

    public override void Swipe(SwipeDir swipe)
    {
        // A swipe that starts or ends in the zone is dropped, and so is one made while a growth
        // effect is active.
        if (CheckNoSwipeZone(startSwipePos) || CheckNoSwipeZone(InputWrapper.GetInputPosition()) || TranscendenceInfo.IsEffectActive
            || LevelUInfo.IsEffectActive)
            return;
        // A swipe to the right does what the left arrow does, and the other way round. A missing
        // or hidden arrow blocks its direction.
        if (swipe == SwipeDir.Right && leftButton is { ActiveAndEnabled: true })
            SwitchDisplay(false);
        else if (swipe == SwipeDir.Left && rightButton is { ActiveAndEnabled: true })
            SwitchDisplay(true);
    }

    public bool CheckNoSwipeZone(Vector3 checkPoint)
    {
        // Without a zone, or with a hidden one, no point is barred.
        if (NoSwipeZone == null || !NoSwipeZone.ActiveAndEnabled)
            return false;
        var corners = NoSwipeZone.WorldCorners;
        // Corners 0 and 2 are taken as opposite ones, and Min and Max make it irrelevant which is
        // the lower. The border counts as outside: with X from 100 to 400, a point at 100 is
        // outside, and one at 101 is inside if its Y fits too.
        var (low, high) = (UIManager.Instance.DummyCamera.WorldToScreen(corners[0]),
            UIManager.Instance.DummyCamera.WorldToScreen(corners[2]));
        return checkPoint.X > Math.Min(low.X, high.X) && checkPoint.X < Math.Max(low.X, high.X) && checkPoint.Y > Math.Min(low.Y, high.Y)
            && checkPoint.Y < Math.Max(low.Y, high.Y);
    }

    // A student is called by her memories.

    private void HandleGainCharacter(RecipeCraftResponseMessage answer)
    {
        // Answers about other recipes arrive here as well, so the answer has to contain the
        // student on show. A null anywhere in the chain gives null, which isn't true, and ends
        // here too.
        if (answer.Error != WebAPIErrorCode.None || detailInfo is not CharacterDetailData info
            || answer.Response?.ParcelResultDB?.CharacterDBs?.Exists(record => record.UniqueId == info.ShowCharacterId) != true)
            return;
        // She is moved before OwnedCharacterIds becomes the list for leafing, which from now on
        // goes through the owned students.
        info.MoveNotOwnedToOwned(info.ShowCharacterId);
        info.ShowIds = info.OwnedCharacterIds;
        info.State = CharacterDetailDisplayState.HasCharacter;
        // The stored page may be 1, which was the profile and would now mean the level-up page.
        curTab = BASIC_INFO;
        UIManager.Instance.SetServerIdOnTopElement(info.CharObj?.ServerId ?? 0, true);
        // The page is redrawn as that of an owned student before the reveal is asked for.
        SetData();
        UIManager.Instance.OpenAsync<UIRewardConfirm>(null,
            reveal => reveal.RewardInit([new RewardConfirmData(ParcelType.Character, info.ShowCharacterId, true)]));
    }

    public override void OnAndroidBackButton()
    {
        // The order matters: while the directing plays the button does nothing, once it is over
        // but the effect still stands the button closes the effect, and without an effect it
        // leaves the screen.
        if (TranscendenceInfo.IsPlayDirecting || LevelUInfo.IsEffectActive)
            return;
        if (TranscendenceInfo.IsEffectActive)
            TranscendenceInfo.OnClickCloseDirecting();
        else
            base.OnAndroidBackButton();
    }

    /// <summary>The page that `./play --shot` looks at.</summary>
    internal int SampledTab;

    public override void SampleOpened()
    {
        // A value of 0 keeps the page that SetData has chosen.
        if (SampledTab > 0)
            (IsOwnedView ? hasCharacterTab : hasNotCharacterTab).SetTab(SampledTab);
    }

    public override void Sample()
    {
        // Needs at least one student in the sample account, as the first is the one shown; the
        // same list serves for leafing.
        var students = SampleAccount.Fill().CharacterInventory.All.Select(static student => student.UniqueId).ToList();
        Initialize(new CharacterDetailData(students, students[0], students, false));
    }
}
