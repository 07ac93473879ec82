<div w-class="display">
    <div w-class="head">
        <span w-class="title">{{it.title}} | </span>
        <zu_common-control_panel-component-button-button title="ON/OFF" func="{{it2.trigger}}"></zu_common-control_panel-component-button-button>
        {{if it.updateCall}}<zu_common-control_panel-component-button-button title="Update" func="{{it.updateCall}}"></zu_common-control_panel-component-button-button>{{end}}
    </div>
    {{if it2.displayFlag}}
    <div w-class="bar"></div>
    <div w-class="lines">
        {{for i, text of it2.textList}}<span w-did="{{i}}" w-class="line" style="color: {{it2.colorList[i]}}">{{text}}</span>{{end}}
    </div>
    {{end}}
</div>
