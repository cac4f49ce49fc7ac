/*
 * Shows on a student's card the value that the sorting rule goes by. Show sets the visibility of
 * each sign anew on every call, so the same card can take another student or rule, and then fills
 * only what is visible: the plain label with a text from CharacterSortText, or, through FillSign,
 * the rule's own sign.
 */
using System.Globalization;

namespace Zorv.Ui;

/// <summary>Under a student's card: the value by which the list is sorted. Some values have a sign of their own.</summary>
public sealed class CharacterSortSigns : Behaviour
{
    [Bind] public Label sortLabel = null!, heartLabel = null!, roleLabel = null!;
    [Bind] public Label[] skillLabel = [];
    [Bind] public SceneObject heart = null!, skill = null!, role = null!, favorite = null!, favoriteOn = null!, favoriteOff = null!;
    [Bind] public Sprite roleIcon = null!;

    public void Show(CharacterObject who, SortingRule rule)
    {
        heart.SetActive(rule == SortingRule.FavorLevel);
        skill.SetActive(rule == SortingRule.SkillLevel);
        role.SetActive(rule == SortingRule.TacticRole);
        favorite.SetActive(rule == SortingRule.Favorite);
        // These rules must agree with the four signs above and with the cases in FillSign, where a
        // rule without a case ends up as the favourite sign.
        var hasSign = rule is SortingRule.FavorLevel or SortingRule.SkillLevel or SortingRule.TacticRole or SortingRule.Favorite;
        sortLabel.SceneObject.SetActive(!hasSign);
        if (!hasSign)
            sortLabel.Text = CharacterSortText.Of(who, rule);
        else
            FillSign(who, rule);
    }

    private void FillSign(CharacterObject who, SortingRule rule)
    {
        switch (rule)
        {
            case SortingRule.FavorLevel:
                heartLabel.Text = who.FavorRank.ToString(CultureInfo.InvariantCulture);
                break;
            case SortingRule.SkillLevel:
                // The order of the levels decides their labels: public, passive and extra passive
                // go to 0, 1 and 2, so at least three labels must be bound.
                foreach (var (i, level) in new[] { who.DB.PublicSkillLevel, who.DB.PassiveSkillLevel, who.DB.ExtraPassiveSkillLevel }.Index())
                    skillLabel[i].Text = UIService.GetParcelLevelText(level);
                break;
            case SortingRule.TacticRole:
                UIService.SetTacticRoleIcon(who.CharacterExcel.TacticRole, roleIcon);
                UIService.SetTacticRoleLabel(who.CharacterExcel.TacticRole, roleLabel);
                break;
            default:
                favoriteOn.SetActive(who.DB.IsFavorite);
                favoriteOff.SetActive(!who.DB.IsFavorite);
                break;
        }
    }
}
