/*
 * Shows the legal text picked by SetAgreementType. The user agreement and privacy policy are
 * handed in through SetData and the fund text comes from the game's resources. The setters only
 * store; OnOpened puts title and content on the screen, so they must be called before it.
 */
namespace Zorv.Screens;

/// <summary>Shows one legal text.</summary>
public sealed class UIPopup_TermServiceInfo : UIBase
{
    public enum AgreementType
    {
        None,
        UserAgreement,
        PrivacyPolicy,
        FundSettlement,
        SpecificCommerce,
    }

    [Bind] public Label titleLabel = null!;
    [Bind] public ScrollView scrollView = null!;
    [Bind] public Label contentLabel = null!;

    private AgreementType currentAgreementType;
    private string userAgreementContent = "", privacyPolicyContent = "", fundSettlementContent = "";

    /// <summary>
    /// Both texts must be there: "A" with "" counts as no content, and UIPopup_AccountSettings then
    /// asks the publisher.
    /// </summary>
    public bool HasContent => userAgreementContent != "" && privacyPolicyContent != "";

    public void SetAgreementType(AgreementType type) => currentAgreementType = type;

    public void SetData(string userAgreementContent, string privacyPolicyContent) =>
        (this.userAgreementContent, this.privacyPolicyContent) = (userAgreementContent, privacyPolicyContent);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Loaded at the first opening and kept. A text that wasn't found stays empty, so the next
        // opening tries again.
        if (fundSettlementContent == "")
            fundSettlementContent = ResourceService.Load<string>("Text/FundLaw_Jp") ?? "";
        var (title, content) = currentAgreementType switch
        {
            AgreementType.UserAgreement => ("UI_Option_Account_Agreement", userAgreementContent),
            AgreementType.PrivacyPolicy => ("UI_Option_Account_PrivacyPolicy", privacyPolicyContent),
            AgreementType.FundSettlement => ("UI_Option_Account_FundLaw", fundSettlementContent),
            AgreementType.SpecificCommerce => ("UI_Option_Account_SpecifiedLaw", ""),
            _ => ("", ""),
        };
        // The type None has no key, so the title stays empty and nothing is looked up.
        titleLabel.Text = title == "" ? "" : ScreenLooks.Localize(title);
        contentLabel.Text = content;
        // The same popup shows texts of different lengths, so each opening starts again from the
        // beginning.
        scrollView.Panel.UpdateAnchors();
        scrollView.ResetPosition();
    }

    public override void Sample()
    {
        // The type and texts are set here for OnOpened to show; twelve repeated lines give the
        // scroll view something longer to hold.
        SetAgreementType(AgreementType.UserAgreement);
        SetData(string.Join('\n',
            Enumerable.Repeat(GameSetting.Language == Language.Jp ? "先生は、生徒たちと仲よく過ごすことに同意します。" : "선생님은 학생들과 사이좋게 지내는 데 동의합니다.", 12)), "");
    }
}
