/*
 * Plays the introduction that UIRewardConfirm waits for, with one coroutine for characters and one
 * for vehicles. Both switch their own half of the page on and the other off, and turn their half
 * off again at the end. The character page is an animation over filled labels and pictures, while
 * the vehicle is loaded and created for the occasion and destroyed afterwards.
 */
using System.Collections;

namespace Zorv.Ui;

/// <summary>A new student of the highest rarity comes with a page of her own.</summary>
public sealed class UIRewardConfirmNewSSR : Behaviour
{
    [Bind] public SceneObject symbolParent = null!, tssParent = null!;
    [Bind] public Label symbolLabel = null!;
    [Bind] public Picture symbolSchoolIcon = null!, symbolBgTexture = null!;
    public ClipPlayer symbolAnimation = null!;

    public IEnumerator CoIntroduce(CharacterExcel row)
    {
        symbolParent.SetActive(true);
        tssParent.SetActive(false);
        symbolLabel.Text = DataManager.Need<CharacterData>().GetCharacterSSRNew(row.Id);
        UIService.LoadSchoolIcon(row.School, symbolSchoolIcon);
        UIService.SetCharacterDetailBackgroundTexture(symbolBgTexture, row.CollectionBGTexturePath);
        symbolAnimation.Play();
        symbolAnimation.Sample();
        yield return symbolAnimation.Wait();
        symbolParent.SetActive(false);
    }

    /// <summary>Its own opening timeline; without one the vehicle is simply there.</summary>
    public IEnumerator CoIntroduceTss(CharacterExcel row)
    {
        symbolParent.SetActive(false);
        tssParent.SetActive(true);
        var load = new Answer<Template?>(done => ResourceService.LoadAsync(row.SpineResourceName, done));
        yield return load;
        // The page may be gone by the time the load answers, so the parent is tested again. A
        // failed load leaves unit null and skips the timeline.
        var unit = load.Value == null || tssParent == null ? null : load.Value.Create(tssParent.Transform);
        if (unit?.GetComponentInChildren<TimelineDirector>() is { Timeline: not null } director)
        {
            director.Play();
            // The director is tested in each round, as it can be destroyed while the timeline
            // plays; the loop then ends.
            while (director != null && director.State == DirectorState.Playing)
                yield return null;
        }
        if (tssParent != null)
            Utility.DestroyAllChild(tssParent.Transform);
        Utility.SetActive(tssParent, false);
    }
}
