<div w-class="level" on-down="down" on-tap="click" w-plugin='{"mod":"zu_common/ui/press"}'>
    <div w-class="plate"><span w-class="{{it.name.length > 4 ? 'name long' : 'name'}}">{{it.name}}</span></div>
    <img src="{{'level' + it.level}}" id="badge" w-class="badge" />
</div>
