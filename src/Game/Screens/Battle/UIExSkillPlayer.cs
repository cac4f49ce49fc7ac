/*
 * Shows a banner with a moving portrait and the skill's name, one for the player's side and one
 * for the enemy's. UIExSkillPlayer only chooses the side and hides both banners while loading or
 * when a story opens. Each UIExSkillPortrait runs on its own: Play replaces whatever it was
 * showing, CoPlay waits for the portrait and then for the clip, and switching the object off ends
 * the show. OnDisable does the cleaning, so every way of hiding a banner also stops its routines
 * and destroys its portrait.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Names the user of a greatest skill: a banner on either side.</summary>
public sealed class UIExSkillPlayer : UIBase
{
    [Bind] public UIExSkillPortrait playerPortrait = null!;
    [Bind] public UIExSkillPortrait enemyPortrait = null!;

    public override bool HasBGM => false;

    public override bool IsFloating => true;

    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
        // A story told in the middle of the fight has the screen for itself.
        this.Hear<UIOpenMessage>(message =>
        {
            if (UIManager.IsScreen(message.UIBase, nameof(UIScenarioNew)))
                HideAll();
        });
    }

    public override IEnumerator Co_Loading()
    {
        HideAll();
        yield return base.Co_Loading();
    }

    private void HideAll()
    {
        playerPortrait.SceneObject.SetActive(false);
        enemyPortrait.SceneObject.SetActive(false);
    }

    public void Play(long characterId, string skillNameKey, bool isEnemy, bool isFormConversed) =>
        (isEnemy ? enemyPortrait : playerPortrait).Play(characterId, skillNameKey, isFormConversed);

    public override void SampleOpened()
    {
        playerPortrait.Play(10001, GreatSkillOf(10001), false);
        enemyPortrait.Play(10003, GreatSkillOf(10003), false);
    }

    private static string GreatSkillOf(long student)
    {
        var group = DataManager.Need<CharacterData>().GetCharacterSkillListData(student, 0, 0, false).ExSkillGroupId(0);
        return DataManager.Need<LocalizeEtcData>().GetSkillName(DataManager.Need<SkillData>().GetData(group, 1).LocalizeSkillId);
    }
}

/// <summary>The banner of one side: her portrait moves in it, and it goes when its clip is over.</summary>
public sealed class UIExSkillPortrait : Behaviour
{
    private const int ExSkillLayer = 5;

    [Bind(Optional = true)] public ClipPlayer? myAnimation;
    [Bind] public SceneObject spineParent = null!;
    [Bind] public Widget maskTexture = null!;
    [Bind] public Label skillNameLabel = null!;

    private PortraitSpineCharacter? portraitSpineCharacter;
    private Routine? playing;

    public long CharacterId { get; private set; }

    public bool IsFormConversed { get; private set; }

    protected override void OnCreate() => myAnimation ??= GetComponent<ClipPlayer>();

    public void Play(long characterId, string skillNameKey, bool isFormConversed)
    {
        CharacterId = characterId;
        IsFormConversed = isFormConversed;
        SceneObject.SetActive(true);
        // The earlier run has to stop first, or its end would switch off the banner in the middle
        // of the new one.
        StopRoutine(playing);
        Unload();
        // The screen may have been closed meanwhile.
        if (SceneObject.ActiveInHierarchy)
            playing = StartRoutine(CoPlay(skillNameKey));
    }

    private IEnumerator CoPlay(string skillNameKey)
    {
        // Until she is there, nothing is seen of the banner.
        if (myAnimation is { Clip: AnimationClip first })
            Utility.SampleAnimation(myAnimation, first.Name, 0);
        yield return CoLoad();
        skillNameLabel.Text = ScreenLooks.Localize(skillNameKey);
        // With no portrait there is no banner: it goes without playing its clip.
        if (portraitSpineCharacter == null)
        {
            SceneObject.SetActive(false);
            yield break;
        }
        portraitSpineCharacter.PlayUIDefaultAnimation();
        // The wait lasts as long as the clip. Without a player or a clip there is no wait, and the
        // banner is hidden at once.
        if (myAnimation is { Clip: AnimationClip clip } player)
        {
            player.Stop();
            player.Play(clip.Name);
            yield return new WaitSeconds(clip.Length);
        }
        SceneObject.SetActive(false);
    }

    private IEnumerator CoLoad()
    {
        // Keeps the id of this request, because CharacterId may change before the answer comes. If
        // 10001 is asked for and then 10003, the late portrait of 10001 no longer matches and is
        // destroyed.
        var wanted = CharacterId;
        // The student is taken or sent away in the callback: she may come after the routine has ended.
        yield return new Answer(done => UIService.LoadPortraitSpineCharacterAsync(wanted, spineParent, maskTexture, portrait =>
        {
            done();
            if (portrait == null)
                return;
            // Also turns her away when the banner is gone or hidden, since OnDisable has already
            // run by then and would not clear her up.
            if (this == null || wanted != CharacterId || !SceneObject.ActiveInHierarchy)
            {
                Destroy(portrait.SceneObject);
                return;
            }
            // Two requests for the same character both pass the check above, so the portrait that
            // came first is destroyed here before the second takes its place.
            Unload();
            portraitSpineCharacter = portrait;
            portrait.SceneObject.SetLayerOfTree(ExSkillLayer);
            portrait.SetExSkillShader();
        }, false, IsFormConversed));
    }

    private void Unload()
    {
        if (portraitSpineCharacter != null)
            Destroy(portraitSpineCharacter.SceneObject);
        portraitSpineCharacter = null;
    }

    protected override void OnDisable()
    {
        // Ends a CoPlay that is still waiting, so that it can't go on to use the portrait
        // destroyed next.
        StopAllRoutines();
        Unload();
    }
}
