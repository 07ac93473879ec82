<div w-class="label" class="center">
    <span class="title" w-class="text">{{it.text}}</span>
</div>
